#pragma once

#include <functional>
#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// Where the emoji are shown, which decides how many fit on a page.
enum class ChatViewType { kChat = 1, kFriend = 2 };

/// Pages of emoji. A tap on one passes its code to sendMessage.
class ChatEmojiWidget : public BaseWidget {
 public:
  struct Data {
    ChatViewType viewType = ChatViewType::kChat;
    std::function<void(const std::string& text)> sendMessage;
  };
  ChatEmojiWidget(Client& client, Node& view, Data data);
  /// Shows the emoji from the first page on.
  void showView();

 private:
  void initView();
  void showDots();
  Data _data;
};

}  // namespace qel
