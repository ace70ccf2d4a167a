#pragma once

#include <functional>
#include <string>

#include "qel/gameplay/chat/view/ChatEmojiWidget.h"

namespace qel {

/// The writing line: a field "text", "btn_send", and "btn_emoji" for the little pictures.
class ChatOperatorWidget : public BaseWidget {
 public:
  struct Data {
    Node* emoji = nullptr;  // of ChatEmojiWidget
    ChatViewType viewType = ChatViewType::kChat;
    std::function<std::string()> channel;  // where the words go
  };
  ChatOperatorWidget(Client& client, Node& view, Data data);
  void setHint(const std::string& hint);
  void hideEmoji();

 private:
  void say();
  void write(const std::string& words);
  void showTooLong();
  Data _data;
  ChatEmojiWidget* _emoji = nullptr;
};

}  // namespace qel
