#pragma once

#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"
#include "qel/gameplay/ladder/view/LadderSeasonPopup.h"

namespace qel {

/// The dates and the rule of the season, with a button to its rewards.
class LadderRuleMediator : public LadderSeasonPopup {
 public:
  using LadderSeasonPopup::LadderSeasonPopup;

 private:
  void showSeason(const LadderMatchSystem& system) override;
};

}  // namespace qel
