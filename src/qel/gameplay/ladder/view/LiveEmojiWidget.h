#pragma once

#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// The emoji that the two players of a live fight can send each other.
class LiveEmojiWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/LiveEmojiWidget.csb";
  struct Data {};
  LiveEmojiWidget(Client& client, Node& view, Data);

 private:
  void send(const std::string& id);
  void showEmoji(const char* side, const std::string& id);
};

}  // namespace qel
