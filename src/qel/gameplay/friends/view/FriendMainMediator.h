#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/friends/api.h"

namespace qel {

/// Friends, those met lately, the search, applications, and who is not spoken to: one list, and what can be done with
/// whom stands on its rows.
class FriendMainMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowFriends& data);
  void changeTabView(int tabType);

 private:
  void showTab(int tab);
  void ask();
  void refresh();
  void fillRow(Node& row, const Friend& one);
  const Friend* at(int row) const;
  void onFirst(int row);
  void onSecond(int row);
  void search();
  void allGifts();

  FriendSystem& _friends = get<FriendSystem>();
  ShowFriends _data;
  int _tab = kGame;
};

/// The words that go with an application.
class FriendAddPopMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Friend& data);

 private:
  void onClickApply();
  Friend _friend;
};

}  // namespace qel
