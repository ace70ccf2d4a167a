#pragma once

#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"
#include "qel/gameplay/ladder/view/LadderSeasonPopup.h"

namespace qel {

/// What is different this season.
class LadderThemeMediator : public LadderSeasonPopup {
 public:
  using LadderSeasonPopup::LadderSeasonPopup;

 private:
  void showSeason(const LadderMatchSystem& system) override;
};

}  // namespace qel
