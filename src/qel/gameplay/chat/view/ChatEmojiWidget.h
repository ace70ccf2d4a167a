#pragma once

#include <functional>
#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// Where an input for chat stands: the little pictures have another size in each.
enum class ChatViewType { kChat = 1, kFriend = 2 };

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
