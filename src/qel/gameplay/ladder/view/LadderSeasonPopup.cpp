/*
 * Opens a season popup at once, or after a request if the known season has no time left.
 */
#include "qel/gameplay/ladder/view/LadderSeasonPopup.h"

namespace qel {

void LadderSeasonPopup::enterWithData() {
  auto& system = get<LadderMatchSystem>();
  if (system.getSeasonLeft() > 0) return showSeason(system);
  system.refreshSeasonInfo(bind([this, &system] { showSeason(system); }));
}

}  // namespace qel
