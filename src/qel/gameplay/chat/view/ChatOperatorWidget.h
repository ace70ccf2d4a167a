#pragma once

#include <functional>
#include <string>

#include "qel/gameplay/chat/view/ChatEmojiWidget.h"

namespace qel {

/// The writing line: a field "text", "btn_send", and "btn_emoji" for the little pictures.
class ChatOperatorWidget : public BaseWidget {
 public:
  struct Data {
    // of ChatEmojiWidget
    Node* emoji = nullptr;
    ChatViewType viewType = ChatViewType::kChat;
    // Where the words go.
    std::function<std::string()> channel;
  };
  ChatOperatorWidget(Client& client, Node& view, Data data);
  void setHint(const std::string& hint);
  void beginLine();
  void hideEmoji();

 private:
  void say();
  void write(const std::string& words);
  void showTooLong();
  Data _data;
  ChatEmojiWidget* _emoji = nullptr;
  // A line is on its way.
  bool _saying = false;
};

}  // namespace qel
