/*
 * Fills the result popup of a fight from the data it is opened with, and plays its opening
 * effects. The grade and the names come from SpStages; the scores and rewards are shown as given.
 */
#include "qel/gameplay/spstage/view/SpStageFinishMediator.h"

#include "common/Number.h"
#include "engine/Action.h"
#include "engine/widgets/Bar.h"
#include "qel/battle/view/LastBattle.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/spstage/controller/SpStageSystem.h"

namespace qel {

void SpStageFinishMediator::enterWithData(const SpStageFinish& data) {
  const SpStages& spStages = get<SpStageSystem>().spStages();
  // One rounded value serves the text, the bar and the choice to celebrate, so they can't
  // disagree: 0.84 gives 84.
  const double percent = floorFixed(data.progress * 100);
  setText("main.ribbon.title", text(spStages.getConfig(spStages.getStageOf(data.pointId))["Name"].view()) + " " +
                                   spStages.getPointConfig(data.pointId)["Difficulty"].text());
  setText("main.card.grade", spStages.getScoreText(data.pointId, data.progress));
  setText("main.card.share", text("StageSp_Share", Value::map({{"num", percent}})));
  view().child<Bar>("main.card.bar").setPercent(static_cast<float>(percent));
  // The total score matters only for boxes, so it is hidden once all of them are open.
  child("main.card.total").setVisible(spStages.hasBoxesLeft(spStages.getStageOf(data.pointId)));
  // lastScore is the total before this fight: 120 and a score of 84 show 204 as the new total and
  // 84 as the gain.
  setText("main.card.total",
          text("StageSp_TotalNow", Value::map({{"num", GameStyle::amountText(data.lastScore + data.score)},
                                               {"more", GameStyle::amountText(data.score)}})));
  get<IconFactory>().fill(child("main.card.rewards"), data.rewards, {.size = 88});
  child("main.card.news").setVisible(data.unlockNewPoint);
  onTap("main.btn_ok", [this] { close(); });
  // A fight that took less than 1 percent of the enemies' health isn't celebrated.
  const bool isCelebrated = percent > 0;
  for (const char* part : {"main.rays", "main.confetti"}) child(part).setVisible(isCelebrated);
  isCelebrated ? showWinners(client(), child("main.winners")) : setText("main.btn_ok", text("Common_OK"));
  child("main.burst").setScale(0.6f).run(scaleTo(0.26f, 1).eased(Ease::outBack));
  // Waits until the burst, which takes 0.26 seconds, has finished growing.
  after(0.8f, [this] { notifyWaiting("battle_finish"); });
}

}  // namespace qel
