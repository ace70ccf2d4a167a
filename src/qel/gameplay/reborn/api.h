#pragma once

#include <string>
#include <vector>

#include "qel/base/View.h"

namespace qel {

/// A fresh sheet: takes back one kind of a hero's growth and gives back what it took. Without an id it shows the
/// weakest hero of the main team.
struct OpenReborn {
  std::string heroId;
  FIELDS(heroId)
};
inline constexpr View<OpenReborn> kHeroRebornView{"HeroRebornView"};

/// Which hero it shall be.
struct ChooseHero {
  std::vector<std::string> without;
  // A text key; "" asks who it shall be.
  std::string title;
  FIELDS(without, title)
};
struct HeroChosen {
  // "" for none
  std::string heroId;
};
inline constexpr Popup<ChooseHero, HeroChosen> kHeroRebornHeroListView{"HeroRebornHeroListView"};

}  // namespace qel
