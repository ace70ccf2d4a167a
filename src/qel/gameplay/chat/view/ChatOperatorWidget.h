#pragma once

#include <functional>
#include <string>

#include "qel/gameplay/chat/view/ChatEmojiWidget.h"

namespace qel {

/// The input line of a chat: the field "text", and the buttons "btn_send" and "btn_emoji".
class ChatOperatorWidget : public BaseWidget {
 public:
  struct Data {
    // The node for a ChatEmojiWidget; null for a line without emoji.
    Node* emoji = nullptr;
    ChatViewType viewType = ChatViewType::kChat;
    // The id of the channel to which lines are sent.
    std::function<std::string()> channel;
  };
  ChatOperatorWidget(Client& client, Node& view, Data data);
  /// Puts a line into the field. The player can say it, or write another one over it.
  void suggest(const std::string& line);
  /// Lets the player type at once.
  void beginLine();
  void hideEmoji();

 private:
  void say();
  /// Adds the code of an emoji to what the player has typed.
  void write(const std::string& words);
  void showTooLong();
  Data _data;
  ChatEmojiWidget* _emoji = nullptr;
  // Whether the server has not answered the last message yet.
  bool _saying = false;
};

}  // namespace qel
