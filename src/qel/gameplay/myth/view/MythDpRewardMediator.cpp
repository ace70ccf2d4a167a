/*
 * Shows a figure next to a reward bar, which does the real work: it holds the progress, finds the
 * first reward that is ready and claims it.
 */
#include "qel/gameplay/myth/view/MythDpRewardMediator.h"

#include "engine/Figure.h"
#include "engine/widgets/Button.h"
#include "qel/gameplay/myth/view/ProgressBarWidget.h"

namespace qel {

void MythDpRewardMediator::enterWithData(const MythDpReward& data) {
  _data = data;
  setText("main.title", data.title);
  Figure& hero = child("main.hero_panel").make<Figure>(data.showModel, 1.1f);
  hero.setTouchable(false);
  hero.play("stand", true);
  // Must be bound before refresh(), which uses the pointer without a check.
  _rewardBar = &bindWidget<ProgressBarWidget>("main.scrollview_bar");
  onTap("main.btn_claim", [this] { _rewardBar->claimFirstReady(); });
  mapEvent(EVT_MYTH_REFRESH_DP_VIEW, &MythDpRewardMediator::refresh);
  refresh();
}

void MythDpRewardMediator::refresh() {
  _rewardBar->updateView(_data.mapId);
  setText("main.points.text_dp_num", std::to_string(static_cast<std::int64_t>(_rewardBar->progress().getScore())));
  // A result of 0 means that no reward is ready, so the button is disabled.
  view().child<Button>("main.btn_claim").setEnabled(_rewardBar->firstReady() > 0);
}

}  // namespace qel
