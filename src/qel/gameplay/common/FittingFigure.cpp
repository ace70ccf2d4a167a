/*
 * Builds hero figures scaled to a wanted height and stands them in a node.
 */
#include "qel/gameplay/common/FittingFigure.h"

#include <algorithm>

namespace qel {

std::unique_ptr<Figure> fittingFigure(std::string_view heroId, float height, float largest) {
  // A temporary figure is measured first. At 200 high, a wanted 300 gives the scale 1.5.
  const float natural = std::max(Figure(heroId).height(), 1.0f);
  return std::make_unique<Figure>(heroId, std::min(height / natural, largest));
}

Figure& standHero(Node& place, std::string_view heroId, float height) {
  constexpr float kLargest = 1.9f;
  Figure& figure = place.add(fittingFigure(heroId, height, kLargest));
  figure.setPosition(place.size().width / 2, 0);
  figure.play("stand", true);
  return figure;
}

}  // namespace qel
