#include "qel/utils/Movements.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/Action.h"
#include "engine/Node.h"

namespace qel::Movements {
namespace {

/// `last` is set for the last node of a row. Only that one returns to the layout, which places the whole row.
void slide(Node& node, Vec2 from, float delayed, bool last) {
  // The target is read when the node is first visible, because a page may arrange its children until then.
  const auto come = [from, place = std::optional<Vec2>()](Node& moved, float share) mutable {
    if (!place) place = moved.position();
    moved.setPosition(*place + from * (1 - Ease::outBack(share)));
  };
  const auto arrive = [last](Node& moved) {
    if (last) moved.returnToLayout();
  };
  node.setOpacity(0);
  node.run(sequence({delay(delayed), callWithNode([come, arrive](Node& node) {
                       node.run(fadeIn(0.08f));
                       node.run(sequence({progress(0.32f, come), callWithNode(arrive)}));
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
  // With many children the pauses get shorter, so that the last one doesn't come too late.
  constexpr float kApart = 0.1f, kAll = 0.5f;
  const float apart = std::min(kApart, kAll / static_cast<float>(std::max<std::size_t>(page.children().size(), 1)));
  float wait = 0;
  for (const auto& node : page.children())
    slide(*node, from, std::exchange(wait, wait + apart), node == page.children().back());
}

void pop(Node& node) {
  node.stopActions();
  node.setScale(1.25f);
  node.run(scaleTo(0.3f, 1).eased(Ease::outBack));
}

}  // namespace qel::Movements
