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
  void start(const std::string& channelId);

 private:
  void next();
  std::string _channelId;
  std::int64_t _last = 0;
  bool _passing = false;
};

}  // namespace qel
