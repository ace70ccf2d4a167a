#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/friends/api.h"

namespace qel {

class PlayerHeadWidget;
class TabBtnWidget;

/// Friends, those met lately, the search, applications, and who is not spoken to: one list, and what can be done with
/// whom stands on its rows.
class FriendMainMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowFriends& data);

 private:
  void showTab(int tab);
  void ask();
  void refresh();
  void fillRow(Node& row, const Friend& one);
  void showEmpty();
  void leaveEmpty();
  const Friend* reader() const;
  /// Friends are a chain of paper dolls; the chosen one is on the card.
  void fillDoll(Node& doll, int row);
  void showChosen();
  void duel(const Friend& one);
  void gift(const Friend& one);
  void write(const Friend& one);
  void showCard(const Friend& one);
  void rename(const Friend& one);
  void part(const Friend& one);
  const Friend* at(int row) const;
  void onFirst(int row);
  void onSecond(int row);
  void search();
  void showAnswer();
  void allGifts();

  FriendSystem& _friends = get<FriendSystem>();
  ShowFriends _data;
  TabBtnWidget* _tabs = nullptr;
  int _tab = kGame;
  // Until then nobody can say that the list is empty.
  bool _answered = false;
  // The friend on the card.
  std::string _chosen;
  PlayerHeadWidget* _head = nullptr;
};

}  // namespace qel
