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
  void markInvitationsSeen();
  /// A text key for why the player has no chat on the open tab; "" when he has one.
  std::string whyClosed() const;
  /// Whether the open tab is for news, or for finding partners and duels. Conversations belong on the other tabs.
  bool isForAnnouncements() const;
  bool mayWrite() const;
  void buildList();
  void onClickJoin();
  void showNewMessages();
  void showSpeaker();
  void showUnread(int count);
  void showPockets();
  ChatTabType tabOfPocket(const std::string& itemId) const;
  void onOnlySelf(bool only);
  void onClickDateBattle();
  void onClickRedPocket();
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
