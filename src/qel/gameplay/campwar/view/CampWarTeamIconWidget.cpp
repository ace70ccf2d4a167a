#include "qel/gameplay/campwar/view/CampWarTeamIconWidget.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "engine/Figure.h"
#include "engine/widgets/Bar.h"

namespace qel {

void CampWarTeamIconWidget::updateView(const CampWarArmy& army) {
  constexpr float kCaptain = 74, kOther = 54, kApart = 45, kFurther = 30;
  view().child<Bar>("hp").setPercent(static_cast<float>(100 * army.health()));
  std::string heroes;
  for (const auto& [position, hero] : army.heroes) heroes += hero + " ";
  Node& heads = child("heads");
  if (heads.customProperty() == heroes) return;
  heads.setCustomProperty(heroes);
  heads.removeChildren();
  // The second hero stands to the left of the captain, all others to the right, each further away than the one before.
  const float shift = kFurther / 2 * static_cast<float>(std::max<std::ptrdiff_t>(0, std::ssize(army.heroes) - 3));
  const Vec2 middle{heads.size().width / 2 - shift, heads.size().height / 2};
  float aside = -kApart;
  int depth = 0;
  for (const auto& [position, hero] : army.heroes) {
    if (hero == army.hero) {
      heads.add(makePortrait(hero, kCaptain), 1).setPosition(middle + Vec2{0, 8});
      continue;
    }
    heads.add(makePortrait(hero, kOther), depth--).setPosition(middle + Vec2{aside, 2});
    aside = aside < 0 ? kApart : aside + kFurther;
  }
}

}  // namespace qel
