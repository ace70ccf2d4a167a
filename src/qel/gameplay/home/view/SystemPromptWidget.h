#pragma once

#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// Shows below the clock which modes are open now, one after the other. A tap opens the mode that is shown.
class SystemPromptWidget : public BaseWidget {
 public:
  SystemPromptWidget(Client& client, Node& view);

 private:
  void refresh();
  int _seconds = 0;
  std::size_t _index = 0;
  std::string _link;
};

}  // namespace qel
