#pragma once

#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// A slip under the clock: what is on at this hour. A tap leads there.
class SystemPromptWidget : public BaseWidget {
 public:
  SystemPromptWidget(Client& client, Node& view);

 private:
  void refresh();
  std::string _link;
};

}  // namespace qel
