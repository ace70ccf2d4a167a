#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/friends/api.h"

namespace qel {

class PlayerHeadWidget;
class TabBtnWidget;

/// The friends' screen, with tabs for friends, players met lately, search, friend requests and blocked players. Friends
/// stand in a row of dolls with a card for the selected one; the other tabs have a list with buttons.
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
  /// Fills one doll in the row of friends.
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
  // Whether the server has answered since the tab was opened. Before that, an empty list says nothing.
  bool _answered = false;
  // The role id of the friend on the card.
  std::string _chosen;
  PlayerHeadWidget* _head = nullptr;
};

}  // namespace qel
