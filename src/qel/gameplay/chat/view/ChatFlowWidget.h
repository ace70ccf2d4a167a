#pragma once

#include <cstdint>
#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// One line at a time that passes by on full screens.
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
