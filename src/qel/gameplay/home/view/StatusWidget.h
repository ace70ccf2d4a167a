#pragma once

#include "qel/base/BaseWidget.h"

namespace qel {

/// Shows the time, the battery, and how quickly the server answers, like the status bar of a phone.
class StatusWidget : public BaseWidget {
 public:
  StatusWidget(Client& client, Node& view);

 private:
  void refresh();
  // Whether the time shows its colon now. The colon blinks, so that the player sees that the clock is running.
  bool _colon = false;
};

/// The text style, as Skin::text() takes it, for a server that answers after so many milliseconds.
const char* delayStyle(int milliseconds);

}  // namespace qel
