#pragma once

#include <string>
#include <vector>

#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"

namespace qel {

/// A tap reaches what one sees: names each button below `root` that nobody listens to, or of which a good part lies
/// under something else.
inline std::vector<std::string> findLostTaps(Stage& stage, Node& root) {
  constexpr int kFinger = 77, kSide = 4;
  constexpr float kLargest = 600;  // what fills the screen is a place that others stand on
  std::vector<std::string> lost;
  std::vector<Node*> all{&root}, buttons;
  while (!all.empty()) {
    Node& node = *all.back();
    all.pop_back();
    if (!node.visible() || !node.touchable()) continue;
    if (const auto* button = dynamic_cast<Button*>(&node); button && button->enabled()) buttons.push_back(&node);
    for (const auto& child : node.children()) all.push_back(child.get());
  }
  for (Node* button : buttons) {
    if (!button->listened()) lost.push_back(pathOf(*button) + " takes taps, and nobody hears of them");
    const Rect area = button->worldBounds();
    if (area.width > kLargest) continue;
    int seen = 0, reached = 0;
    std::string other;
    for (int i = 0; i < kSide * kSide; ++i) {
      const float step = 1.0f / kSide, across = (static_cast<float>(i % kSide) + 0.5f) * step,
                  up = (static_cast<float>(i / kSide) + 0.5f) * step;
      const Vec2 at{area.x + across * area.width, area.y + up * area.height};
      bool cut = !Rect{0, 0, stage.size().width, stage.size().height}.contains(at);
      for (Node* around = button->parent(); around; around = around->parent())
        cut = cut || !around->showsChildrenAt(around->fromWorld(at));
      if (cut) continue;
      stage.touch({.id = kFinger, .phase = Touch::Phase::Began, .at = at});
      const Node* taker = stage.holder(kFinger);
      stage.touch({.id = kFinger, .phase = Touch::Phase::Canceled, .at = at});
      if (!taker) continue;  // outside of a round one
      ++seen;
      const bool own = taker == button || taker->standsIn(*button);
      reached += own;
      if (!own) other = pathOf(*taker);
    }
    if (seen >= kSide * kSide / 2 && 4 * reached <= 3 * seen) lost.push_back(pathOf(*button) + " lies under " + other);
  }
  return lost;
}

}  // namespace qel
