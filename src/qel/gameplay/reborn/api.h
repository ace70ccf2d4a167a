#pragma once

#include <string>
#include <vector>

#include "qel/base/View.h"

namespace qel {

/// The screen that resets one kind of a hero's growth and returns its costs. Without an id it shows the main team's
/// weakest hero.
struct OpenReborn {
  std::string heroId;
  FIELDS(heroId)
};
inline constexpr View<OpenReborn> kHeroRebornView{"HeroRebornView"};

/// Lets the player choose an owned hero, except those in `without`.
struct ChooseHero {
  std::vector<std::string> without;
  // A text key; "" keeps the title of the layout.
  std::string title;
  FIELDS(without, title)
};
struct HeroChosen {
  // "" when the player has chosen nobody
  std::string heroId;
};
inline constexpr Popup<ChooseHero, HeroChosen> kHeroRebornHeroListView{"HeroRebornHeroListView"};

}  // namespace qel
