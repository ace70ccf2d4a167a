#pragma once

#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// Two people who fight can't talk, but they can hold up a picture.
class LiveEmojiWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/LiveEmojiWidget.csb";
  struct Data {};
  LiveEmojiWidget(Client& client, Node& view, Data);

 private:
  void send(const std::string& id);
  void hold(const char* side, const std::string& id);
};

}  // namespace qel
