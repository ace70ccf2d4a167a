#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/friends/api.h"

namespace qel {

class PlayerHeadWidget;
class TabBtnWidget;

/// The friends' screen, with tabs for friends, players met lately, search, friend requests and blocked players. The tab
/// of friends shows each as a doll, which is a small figure, and a card with buttons for the chosen one. The other tabs
/// have a list with buttons in each row.
class FriendMainMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowFriends& data);

 private:
  void connectList();
  void connectDolls();
  void makeTabs();
  void connectNews();
  void showTab(int tab);
  /// Asks the server for the players on the open tab.
  void requestTab();
  void refresh();
  void fillRow(Node& row, const Friend& one);
  /// Shows the text of an empty list, and the button that leads to another tab.
  void showEmpty();
  /// Leads from an empty tab to the one where the player finds somebody: friends or search.
  void leaveEmptyTab();
  /// The first friend who is no neighbour, and so can read messages; null without one.
  const Friend* firstRealFriend() const;
  /// Fills the doll of the friend with this number, from 1. The doll after the last friend leads to the search.
  void fillDoll(Node& doll, int row);
  /// Fills the card of the chosen friend.
  void showChosen();
  void duel(const Friend& one);
  /// Takes the friend's gift if one waits, otherwise sends one.
  void takeOrGiveGift(const Friend& one);
  void openConversation(const Friend& one);
  void showCard(const Friend& one);
  void rename(const Friend& one);
  void unfriend(const Friend& one);
  /// The player in a row of the open tab, from 1; null for a row that the list doesn't have.
  const Friend* playerInRow(int row) const;
  /// The buttons "btn_first" and "btn_second" in a row do something else on each tab.
  void onFirstButton(int row);
  void onSecondButton(int row);
  void search();
  /// Shows the list that the server has sent.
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
