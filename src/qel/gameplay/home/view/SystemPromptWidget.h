#pragma once

#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// Shows under the clock which modes are open at this hour, one after the other. A tap leads there.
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
