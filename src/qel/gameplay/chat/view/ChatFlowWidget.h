#pragma once

#include <cstdint>
#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// Shows new chat lines on a full screen, one at a time.
class ChatFlowWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/ChatFlowWidget.csb";
  ChatFlowWidget(Client& client, Node& view);
  /// Begins to show the new messages of a channel.
  void start(const std::string& channelId);

 private:
  /// Shows the next new message, unless one is still passing by.
  void next();
  std::string _channelId;
  // The id of the last message that was shown or skipped.
  std::int64_t _last = 0;
  bool _messageRuns = false;
};

}  // namespace qel
