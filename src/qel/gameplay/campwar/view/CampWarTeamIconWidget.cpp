#include "qel/gameplay/campwar/view/CampWarTeamIconWidget.h"

#include <algorithm>
#include <string>

#include "engine/Figure.h"
#include "engine/widgets/Bar.h"

namespace qel {

void CampWarTeamIconWidget::updateView(const CampWarArmy& army) {
  constexpr float kCaptain = 74, kOther = 54, kApart = 45;
  view().child<Bar>("hp").setPercent(static_cast<float>(100 * army.health()));
  std::string heroes;
  for (const auto& [position, hero] : army.heroes) heroes += hero + " ";
  Node& heads = child("heads");
  if (heads.customProperty() == heroes) return;
  heads.setCustomProperty(heroes);
  heads.removeChildren();
  const Vec2 middle{heads.size().width / 2, heads.size().height / 2};
  float side = -1;
  for (const auto& [position, hero] : army.heroes) {
    const bool captain = hero == army.hero;
    heads.add(makePortrait(hero, captain ? kCaptain : kOther), captain)
        .setPosition(middle + (captain ? Vec2{0, 8} : Vec2{kApart * side, 2}));
    if (!captain) side += 2.0f / static_cast<float>(std::max<std::size_t>(1, army.heroes.size() - 2));
  }
}

}  // namespace qel
