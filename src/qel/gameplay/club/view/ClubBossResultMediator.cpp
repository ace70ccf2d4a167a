/*
 * Fills the result popup once from the data it is opened with: the boss's name and figure, the
 * damage dealt, his remaining health and the rewards. The OK button and a tap beside the popup
 * both end in leave(), which closes the popup and then calls the opener's callback, if there is
 * one.
 */
#include "qel/gameplay/club/view/ClubBossResultMediator.h"

#include <cmath>

#include "engine/Figure.h"
#include "engine/widgets/Bar.h"
#include "qel/battle/view/LastBattle.h"
#include "qel/gameplay/club/controller/ClubBossSystem.h"
#include "qel/gameplay/club/view/ClubBossParts.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void ClubBossResultMediator::enterWithData(const ClubBossResult& data) {
  _data = data;
  const protocol::club::ClubBossFight& fight = data.fight;
  const auto point = get<ClubBossSystem>().rules().getPoint(data.pointId);
  setText("main.title", text("ClubBoss_Result", Value::map({{"name", text(point["EnemyName"].view())}})));
  Figure& boss = standHero(child("main.head"), point["PointHead"].view(), child("main.head").size().height);
  boss.setPose(fight.last.value_or(false) ? "down" : "hurt");
  showWinners(client(), child("main.winners"));
  // The share arrives in hundredths of a percent and is shown with one decimal: 1234 becomes 12.34
  // and then 12.3.
  const double dealt = fight.damagePct.value_or(0) / 100;
  setText("main.dealt", text("ClubBoss_Dealt", Value::map({{"pct", std::round(dealt * 10) / 10}})));
  setText("main.total",
          text("ClubBoss_Total",
               Value::map({{"num", GameStyle::amountText(static_cast<std::int64_t>(fight.damage.value_or(0)))}})));
  // Health comes in the same unit, so 2550 puts the bar at 25.5. Without a value the boss counts
  // as having none left.
  const int left = fight.hpPct.value_or(0);
  view().child<Bar>("main.health.bar").setPercent(static_cast<float>(left) / 100);
  setText("main.health.left", text("ClubBoss_Left", Value::map({{"pct", exactBossPercent(left)}})));
  child("main.last").setVisible(fight.last.value_or(false));
  // The rewards are merged, because the team may have fought several times.
  if (fight.rewards)
    get<IconFactory>().fill(child("main.rewards"), RewardSystem::mergeRewards({fight.rewards->read()}), {.size = 84});
  onTap("main.btn_ok", &ClubBossResultMediator::leave);
}

void ClubBossResultMediator::leave() {
  // Copied before close(), so that the call afterwards doesn't depend on this popup's data.
  const auto closed = _data.closed;
  close();
  if (closed) closed();
}

}  // namespace qel
