#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

struct HeroBoxResult {
  // One for each box, as they were shown.
  std::vector<Rewards> rewardLists;
  FIELDS(rewardLists)
};
inline constexpr Popup<HeroBoxResult> kHeroBoxActivityResultView{"HeroBoxActivityResultView"};

/// Who or what has come up; with it how many Snippets, where the player knows the hero already.
std::string revealedName(const Actor& screen, const Reward& found);

/// All that came up: a hero in the middle of the star, if there is one.
class HeroBoxActivityResultMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const HeroBoxResult& data);
};

}  // namespace qel
