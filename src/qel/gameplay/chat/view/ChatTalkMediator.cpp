/*
 * Runs a private talk with one player, joining a message list and an input line on the same
 * channel. New messages, a changed history and changed single messages arrive as events and are
 * passed to the list.
 */
#include "qel/gameplay/chat/view/ChatTalkMediator.h"

#include "qel/gameplay/chat/view/ChatMessageList.h"
#include "qel/gameplay/chat/view/ChatOperatorWidget.h"

namespace qel {

void ChatTalkMediator::enterWithData(const ShowTalk& data) {
  _channelId = std::string(ChannelType::kPrivate) + "-" + data.rid;
  auto& chat = get<ChatSystem>().getChat();
  // A first talk has no channel yet, and takeNew() does nothing without one.
  if (!chat.getChannel(_channelId)) chat.createChannel(_channelId);
  setText("main.title", data.nickname);
  auto& writing = bindWidget<ChatOperatorWidget>(
      "main.operator",
      {.emoji = &child("emoji"), .viewType = ChatViewType::kFriend, .channel = [this] { return _channelId; }});
  if (!data.hint.empty()) writing.suggest(data.hint);
  _list = &bindWidget<ChatMessageList>("main.list", {});
  keep(_list->view().touched().connect([&writing](Node&, const Touch&) { writing.hideEmoji(); }));
  _list->showChannel(_channelId);
  mapEvent(EVT_CHAT_NEW_MESSAGE, &ChatTalkMediator::showNewMessages);
  // The player may have begun to ignore this person.
  mapEvent(EVT_CHAT_HISTORY, [this](const None&) {
    // firstVisible() is read before showChannel() drops the rows, so the player keeps his place.
    _list->showChannel(_channelId, _list->firstVisible());
    showNewMessages();
  });
  mapEvent(EVT_CHAT_REFRESH_OLDMSG, [this](const ChatMessageChanged& changed) { _list->redraw(changed.message); });
  showNewMessages();
}

void ChatTalkMediator::showNewMessages() {
  _list->takeNew();
  child("main.empty").setVisible(get<ChatSystem>().getShowMessage(_channelId).empty());
  // Messages that arrive while the talk is open count as read at once.
  get<ChatSystem>().markRead(_channelId);
}

}  // namespace qel
