#pragma once

#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"
#include "qel/gameplay/ladder/view/LadderSeasonPopup.h"

namespace qel {

/// When this season began and ends, how it is played, and the way to what it pays.
class LadderRuleMediator : public LadderSeasonPopup {
 public:
  using LadderSeasonPopup::LadderSeasonPopup;

 private:
  void showSeason(const LadderMatchSystem& system) override;
};

}  // namespace qel
