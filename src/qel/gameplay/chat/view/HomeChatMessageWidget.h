#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/base/Events.h"
#include "qel/gameplay/chat/api.h"

namespace qel {

/// The chat strip on a full screen: a channel's latest lines, the newest on top. A tap on it opens the chat.
class HomeChatMessageWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/ChatMessageWidget.csb";
  using Data = ChatStrip;
  HomeChatMessageWidget(Client& client, Node& view, Data data);

  /// Whether the strip shows a message. Clubs that look for members are only shown to their own camp.
  bool canShow(const Message& message) const;
  void updateNewMessage();
  /// Builds the list anew. `rules` turn the strip's sources on or off.
  void updateView(const ChatChannel::Rules& rules = {});
  void updateDateBattle();
  void updateRedPocket();

 private:
  std::vector<const Message*> messages() const;
  void buildList();
  /// Adds a message to the strip. False when canShow() forbids it.
  bool addMessage(const Message& message, bool onTop);
  void addRow(const Message& message, bool onTop);
  /// Adds older messages at the end of the list.
  void addOlder();
  /// Folds the strip to few shortened lines, or unfolds it.
  void fold(bool folded);
  void openChat(ChatTabType tab, bool writes = false);

  Data _data;
  ChatSystem& _system = get<ChatSystem>();
  // The ids of the messages that the strip has added, or left out because of canShow().
  std::set<std::int64_t> _taken;
  // `_hasRung`: the sound for a red pocket was played. `_scrollsItself`: the list scrolls by code, not by the player.
  bool _folded = true, _hasRung = false, _scrollsItself = false;
  // Opens the chat as soon as the player types. Works only while the strip is unfolded.
  Node* _typing = nullptr;
};

}  // namespace qel
