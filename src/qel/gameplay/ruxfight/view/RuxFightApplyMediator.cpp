/*
 * Runs the sign-up page: during kApply it lists the names and the first prize, and otherwise it
 * gives the area to the page of kRuxFightShowView. setupView fills the prize once and starts a
 * one-second timer. refreshView rebuilds the rest and ends in showTime, which the timer also calls
 * so that the countdown moves between refreshes.
 */
#include "qel/gameplay/ruxfight/view/RuxFightApplyMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/arena/model/ArenaSeason.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

void RuxFightApplyMediator::setupView() {
  every(1, [this] { showTime(); });
  const std::string first = rankRewardOf(world(), world().config().constant("RUX_PlaceRewards"), 1);
  get<IconFactory>().fill(child("main.prizes.first"), world().get<RewardSystem>().getContent(first), {.size = 68});
  refreshView();
}

void RuxFightApplyMediator::refreshView() {
  const RuxFight& evening = _system.getRuxFight();
  const bool open = evening.getStatus() == RuxStatus::kApply;
  child("main").setVisible(open);
  child("last").setVisible(!open);
  if (!open) showPage("last", kRuxFightShowView);
  const std::vector<std::string>& names = evening.getNames();
  const std::string own = world().get<Player>().getNickName();
  // The layout has twelve fixed rows. Names past the twelfth are left out, and rows without a name
  // are hidden.
  for (std::size_t i = 0; i < 12; ++i) {
    Node& row = child("main.names.name_" + std::to_string(i + 1));
    row.setVisible(i < names.size());
    if (i >= names.size()) continue;
    // Both labels get the name, and this comparison decides which of the two is seen.
    row.child("own").setVisible(names[i] == own);
    row.child<Label>("own.name").setText(names[i]);
    row.child<Label>("other").setText(names[i]);
    row.child("other").setVisible(names[i] != own);
  }
  child("main.applied").setVisible(evening.getMyStatus() != RuxMyStatus::kNone);
  showTime();
}

void RuxFightApplyMediator::showTime() {
  const RuxFight& evening = _system.getRuxFight();
  const auto& time = world().get<TimeUtil>();
  const std::int64_t left = evening.getMatchStartTime() - time.now();
  const bool listed = evening.getMyStatus() != RuxMyStatus::kNone, open = time.now() < evening.getApplyEndTime();
  setText("main.until.text", text(listed ? "RuxFight_ListedHere" : "RuxFight_ApplyHere",
                                  Value::map({{"until", TimeUtil::localDate("%H:%M", evening.getApplyEndTime())},
                                              {"start", TimeUtil::localDate("%H:%M", evening.getMatchStartTime())}})));
  // A listed player keeps this panel after sign-up ends, with the other text. Others lose it at
  // that moment.
  child("main.until").setVisible(listed || open);
  // Once the start has passed, left is negative, so the countdown stops at 0.
  setText("main.start.time",
          text("RuxFight_StartsIn", Value::map({{"time", RuxFightSystem::timeText(std::max<std::int64_t>(left, 0))}})));
}

}  // namespace qel
