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
  void requestTab();
  void refresh();
  void fillRow(Node& row, const Friend& one);
  void showEmpty();
  void leaveEmptyTab();
  const Friend* firstRealFriend() const;
  /// Fills one doll in the row of friends.
  void fillDoll(Node& doll, int row);
  void showChosen();
  void duel(const Friend& one);
  void takeOrGiveGift(const Friend& one);
  void openConversation(const Friend& one);
  void showCard(const Friend& one);
  void rename(const Friend& one);
  void unfriend(const Friend& one);
  const Friend* playerInRow(int row) const;
  void onFirstButton(int row);
  void onSecondButton(int row);
  void search();
  void showAnswer();
  void takeAndGiveAllGifts();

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
