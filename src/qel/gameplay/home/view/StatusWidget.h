#pragma once

#include "qel/base/BaseWidget.h"

namespace qel {

/// Like a phone's status bar: the time, the battery, and how quickly the server answers.
class StatusWidget : public BaseWidget {
 public:
  StatusWidget(Client& client, Node& view);

 private:
  void refresh();
  // Whether the time shows its colon, which blinks so that one sees the clock go.
  bool _colon = false;
};

/// The word of Skin::text for a network that answers after so many milliseconds.
const char* delayStyle(int milliseconds);

}  // namespace qel
