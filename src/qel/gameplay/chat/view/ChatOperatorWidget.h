#pragma once

#include <functional>
#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

class ChatEmojiWidget;

/// Where an input for chat stands: the little pictures have another size in each.
enum class ChatViewType { kChat = 1, kFriend = 2 };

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

/// Little pictures on pages; a tap hands over the text that stands for one.
class ChatEmojiWidget : public BaseWidget {
 public:
  struct Data {
    ChatViewType viewType = ChatViewType::kChat;
    std::function<void(const std::string& text)> sendMessage;
  };
  ChatEmojiWidget(Client& client, Node& view, Data data);
  /// From the first page.
  void showView();

 private:
  void initView();
  void showDots();
  Data _data;
};

}  // namespace qel
