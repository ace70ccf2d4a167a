#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

struct HeroBoxResult {
  // The rewards of each box, in the order in which they were shown.
  std::vector<Rewards> rewardLists;
  FIELDS(rewardLists)
};
inline constexpr Popup<HeroBoxResult> kHeroBoxActivityResultView{"HeroBoxActivityResultView"};

/// The name of a reward; for a hero whom the player has already, with the number of pieces that he gets instead.
std::string revealedName(const Actor& screen, const Reward& found);

/// All rewards of the opened boxes, with a hero in the middle if there is one.
class HeroBoxActivityResultMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const HeroBoxResult& data);
};

}  // namespace qel
