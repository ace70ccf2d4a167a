#include "qel/gameplay/common/StarRow.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"

namespace qel {

void showStars(Node& row, int stars, int most, float size, bool newest) {
  constexpr int kMostShown = 50;
  // In damaged data a hero may have any number of stars.
  most = std::min(most, kMostShown);
  while (static_cast<int>(row.children().size()) < most) {
    // A node around the star, so that the row doesn't move while the star is scaled.
    Node& place = row.make<Node>();
    place.setTouchable(false).setSize({size, size});
    place.make<Sprite>().setSize({size, size}).setPosition(size / 2, size / 2);
  }
  for (int i = 0; i < static_cast<int>(row.children().size()); ++i) {
    Node& place = row.children()[static_cast<std::size_t>(i)]->setVisible(i < most);
    auto& star = dynamic_cast<Sprite&>(*place.children().front());
    star.setPicture(Pictures::icon(i < stars ? "star" : "starUnlit", size));
    if (!newest || i != stars - 1) continue;
    star.setScale(3);
    star.run(scaleTo(0.3f, 1).eased(Ease::inCubic));
    star.setRotation(-40);
    star.run(rotateTo(0.34f, 0).eased(Ease::outBack));
  }
}

}  // namespace qel
