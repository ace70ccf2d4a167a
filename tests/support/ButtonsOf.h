#pragma once

#include <vector>

#include "engine/widgets/Button.h"

namespace qel {

/// All buttons under the node that can be tapped now, except those that lead back.
inline std::vector<Button*> buttonsOf(Node& node) {
  std::vector<Button*> buttons;
  if (!node.visible() || !node.touchable()) return buttons;
  if (auto* button = dynamic_cast<Button*>(&node); button && button->style() != Button::Style::Back)
    buttons.push_back(button);
  for (const auto& child : node.children())
    for (Button* button : buttonsOf(*child)) buttons.push_back(button);
  return buttons;
}

}  // namespace qel
