#pragma once

#include <functional>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/chat/api.h"

namespace qel {

/// The choice to share something with everybody or with the club. A tap beside it closes it.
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
