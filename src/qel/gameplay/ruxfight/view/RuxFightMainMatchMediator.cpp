#include "qel/gameplay/ruxfight/view/RuxFightMainMatchMediator.h"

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
      _treeStays = true;
      showPage("page", kRuxFightFinalView);
      break;
    case RuxStatus::kShow:
      showPage("page", _treeStays ? kRuxFightFinalView : kRuxFightShowView);
      if (_treeStays)
        after(kCheer, [this] {
          _treeStays = false;
          refreshView();
        });
      break;
  }
}

}  // namespace qel
