#pragma once

#include "qel/gameplay/chat/view/HomeChatMessageWidget.h"

namespace qel {

/// The chat strip beside a screen's title.
class TopChatMessageWidget : public HomeChatMessageWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/ChatMessageTopWidget.csb";
  using HomeChatMessageWidget::HomeChatMessageWidget;
};

}  // namespace qel
