#include "qel/utils/Movements.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/Action.h"
#include "engine/Node.h"

namespace qel::Movements {
namespace {

/// When one in a row returns to the layout, all others there are placed, too: that is for the last one that moves.
void slide(Node& node, Vec2 from, float delayed, bool last) {
  // Its place is read in the first frame in which it is seen: whoever shows a page puts its papers in order before.
  const auto come = [from, place = std::optional<Vec2>()](Node& moved, float share) mutable {
    if (!place) place = moved.position();
    moved.setPosition(*place + from * (1 - Ease::outBack(share)));
  };
  const auto arrive = [last](Node& moved) {
    if (last) moved.returnToLayout();
  };
  node.setOpacity(0);
  node.run(sequence({delay(delayed), callWithNode([come, arrive](Node& paper) {
                       paper.run(fadeIn(0.08f));
                       paper.run(sequence({progress(0.32f, come), callWithNode(arrive)}));
                     })}));
}

}  // namespace

void dropIn(Node& node, float delayed) {
  slideIn(node, {0, 60}, delayed);
  node.run(sequence({delay(delayed), rotateTo(0.16f, 3).eased(Ease::sine), rotateTo(0.18f, -1.5f).eased(Ease::sine),
                     rotateTo(0.22f, 0).eased(Ease::sine)}));
}

void slideIn(Node& node, Vec2 from, float delayed) { slide(node, from, delayed, true); }

void riseInTurn(Node& page, Vec2 from) {
  // However many there are, nobody waits for the last one.
  constexpr float kApart = 0.1f, kAll = 0.5f;
  const float apart = std::min(kApart, kAll / static_cast<float>(std::max<std::size_t>(page.children().size(), 1)));
  float wait = 0;
  for (const auto& paper : page.children())
    slide(*paper, from, std::exchange(wait, wait + apart), paper == page.children().back());
}

void pop(Node& node) {
  node.stopActions();
  node.setScale(1.25f);
  node.run(scaleTo(0.3f, 1).eased(Ease::outBack));
}

}  // namespace qel::Movements
