#pragma once

#include <functional>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/chat/api.h"

namespace qel {

/// To everybody, or to the club: pops up over a share button, and goes with the next tap beside it.
class ChatShareEnterWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/ChatShareEnterWidget.csb";
  struct Data {
    bool showTimes = false;
    std::function<void()> onWorldShareClicked = {}, onClubShareClicked = {};
  };
  ChatShareEnterWidget(Client& client, Node& view, Data data);
  Size getContentSize() const { return view().size(); }
  void updateTimes(MessageType kind);

 private:
  Data _data;
};

}  // namespace qel
