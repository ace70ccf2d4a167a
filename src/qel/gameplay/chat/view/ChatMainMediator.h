#pragma once

#include <string>

#include "qel/base/AlertView.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/chat/api.h"

namespace qel {

class ChatMessageList;
class ChatOperatorWidget;
class Figure;
class TabController;

/// The chat: a tab for each channel, its messages, and the input line.
class ChatMainMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowChat& data);
  void willBeClosed(Payload&) override;

  /// Asks something, and leads to the club when the answer is yes.
  void showAlertPop(Alert alert);
  void jumpToChannelByType(ChatTabType tab);

 private:
  void setUpTabs();
  bool isShown(ChatTabType tab) const;
  void showTab(ChatTabType tab);
  /// Marks the invitations to duels as seen while their tab is open.
  void markInvitationsSeen();
  /// A text key for why the player has no chat on the open tab; "" when he has one.
  std::string whyClosed() const;
  /// Whether the open tab is for news, or for finding partners and duels, and not for conversations.
  bool isForAnnouncements() const;
  bool mayWrite() const;
  void buildList();
  void onClickJoin();
  void showNewMessages();
  /// Shows the hero of the player who has written last.
  void showSpeaker();
  void showUnread(int count);
  /// Chooses the red pocket to offer: one for the open tab, else the first that can be sent. One for clubs needs a
  /// club.
  void showPockets();
  /// The tab on which a red pocket is posted.
  ChatTabType tabOfPocket(const std::string& itemId) const;
  void onOnlySelf(bool only);
  void onClickDateBattle();
  void onClickRedPocket();
  /// Tells a player without red pockets what they are good for, and how to get one.
  void explainRedPockets();
  void onRedPocketSent(const RedPocketSent& sent);

  ChatSystem& _system = get<ChatSystem>();
  ShowChat _data;
  ChatTabType _tab = ChatTabType::kWorld;
  ChatMessageList* _list = nullptr;
  ChatOperatorWidget* _operator = nullptr;
  TabController* _tabs = nullptr;
  Figure* _speaker = nullptr;
  // The red pocket that the player can send now; "" for none.
  std::string _pocket;
};

}  // namespace qel
