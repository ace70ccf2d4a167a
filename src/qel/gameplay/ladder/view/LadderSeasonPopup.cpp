#include "qel/gameplay/ladder/view/LadderSeasonPopup.h"

namespace qel {

void LadderSeasonPopup::enterWithData() {
  auto& system = get<LadderMatchSystem>();
  if (!system.getLadderSeason().rule.empty()) return showSeason(system);
  system.refreshSeasonInfo(bind([this, &system] { showSeason(system); }));
}

}  // namespace qel
