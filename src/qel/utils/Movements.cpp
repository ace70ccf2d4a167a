#include "qel/utils/Movements.h"

#include <algorithm>
#include <utility>

#include "engine/Action.h"
#include "engine/Node.h"

namespace qel::Movements {

void dropIn(Node& node, float delayed) {
  slideIn(node, {0, 60}, delayed);
  node.run(sequence({delay(delayed), rotateTo(0.16f, 3).eased(Ease::sine), rotateTo(0.18f, -1.5f).eased(Ease::sine),
                     rotateTo(0.22f, 0).eased(Ease::sine)}));
}

void slideIn(Node& node, Vec2 from, float delayed) {
  const Vec2 place = node.position();
  node.setPosition(place + from).setOpacity(0);
  node.run(sequence({delay(delayed), fadeIn(0.08f)}));
  node.run(sequence({delay(delayed), moveTo(0.32f, place).eased(Ease::outBack),
                     callWithNode([](Node& moved) { moved.returnToLayout(); })}));
}

void riseInTurn(Node& page) {
  // However many there are, nobody waits for the last one.
  constexpr float kApart = 0.1f, kAll = 0.5f;
  const float apart = std::min(kApart, kAll / static_cast<float>(std::max<std::size_t>(page.children().size(), 1)));
  float wait = 0;
  for (const auto& paper : page.children()) slideIn(*paper, {0, -100}, std::exchange(wait, wait + apart));
}

void pop(Node& node) {
  node.stopActions();
  node.setScale(1.25f);
  node.run(scaleTo(0.3f, 1).eased(Ease::outBack));
}

}  // namespace qel::Movements
