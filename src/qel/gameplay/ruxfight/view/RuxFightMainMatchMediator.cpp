/*
 * Picks the page that fits the tournament's status and picks again whenever match or tournament
 * data arrive. Two flags carry memory between these calls, so that the tree of the final stays up
 * for a while after the last match.
 */
#include "qel/gameplay/ruxfight/view/RuxFightMainMatchMediator.h"

#include <utility>

#include "qel/gameplay/ruxfight/api.h"

namespace qel {

void RuxFightMainMatchMediator::setupView() {
  mapEvent(EVT_RUXFIGHT_UPDATEMATCH_SUCC, [this](const None&) { refreshView(); });
  mapEvent(EVT_RUXFIGHT_TOURINFO_SUCC, [this](const None&) { refreshView(); });
  refreshView();
}

void RuxFightMainMatchMediator::refreshView() {
  // For so many seconds after the final, the tree shows its winner before the posters come.
  constexpr float kCheer = 8;
  switch (get<RuxFightSystem>().getRuxFight().getStatus()) {
    case RuxStatus::kNotOpen:
    case RuxStatus::kApply:
      showPage("page", kRuxFightApplyView);
      break;
    case RuxStatus::kFrist:
      showPage("page", kRuxFightFristView);
      break;
    case RuxStatus::kFinal:
      _finalRuns = true;
      showPage("page", kRuxFightFinalView);
      break;
    case RuxStatus::kShow:
      // The exchange starts the wait just once per final. A view opened when the status is already
      // kShow never saw the final and goes straight to the winners.
      if (std::exchange(_finalRuns, false)) {
        _treeStays = true;
        after(kCheer, [this] {
          _treeStays = false;
          refreshView();
        });
      }
      showPage("page", _treeStays ? kRuxFightFinalView : kRuxFightShowView);
      break;
  }
}

}  // namespace qel
