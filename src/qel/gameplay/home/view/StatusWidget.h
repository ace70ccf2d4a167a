#pragma once

#include "qel/base/BaseWidget.h"

namespace qel {

/// What a phone's own edge would show: the time, the battery, and how quickly the server answers.
class StatusWidget : public BaseWidget {
 public:
  StatusWidget(Client& client, Node& view);

 private:
  void refresh();
  // It blinks, so one sees that the clock goes.
  bool _colon = false;
};

/// The word of Skin::text for a network that answers after so many milliseconds.
const char* delayStyle(int milliseconds);

}  // namespace qel
