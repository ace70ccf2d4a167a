/*
 * Builds the reward tiers from the configuration once, then lets each update from the server mark
 * which of them are reached. The order set in the constructor is what getTaskDoneIndex relies on.
 * The other methods translate the configured type and the closing time for display and lookup.
 */
#include "qel/gameplay/activity/model/RankActivity.h"

#include <algorithm>

#include "common/Number.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "protocol/rank.h"

namespace qel {

RankActivity::RankActivity(World& world, std::string id) : BaseActivity(world, std::move(id)) {
  for (const Value& tier : getActivityConfig()["taskReward"].items())
    _tiers.push_back({0, tier["score"].number(), tier["reward"].text(), tier["rank"].asInt()});
  // With the highest score first, the first reached tier is also the best one. Tiers with equal
  // scores keep their configured order.
  std::ranges::stable_sort(_tiers, [](const Tier& one, const Tier& other) { return one.score > other.score; });
}

void RankActivity::synchronize(const Value& data) {
  BaseActivity::synchronize(data);
  if (data.contains("rankScore")) _rankScore = data["rankScore"].number();
  if (data.contains("closeTime")) _closeTime = data["closeTime"].integer();
  // The server keys the states by the score as text, so numberText must write it the same way. A
  // tier without an entry keeps its state.
  for (Tier& tier : _tiers)
    if (const Value& state = data["obtainedRewards"][numberText(tier.score)]; !state.isNull())
      tier.state = state.asInt();
}

int RankActivity::getTaskDoneIndex() const {
  const auto done = std::ranges::find_if(_tiers, [](const Tier& tier) { return tier.state == 1; });
  // States 0, 1, 1 for the scores 300, 200, 100 give 2, the tier for 200.
  return done == _tiers.end() ? 0 : static_cast<int>(done - _tiers.begin()) + 1;
}

std::optional<int> RankActivity::getNeedRankType() const {
  using namespace protocol::rank;
  constexpr std::pair<std::string_view, int> kTypes[] = {
      {"NORMAL_STAGE", kStageStar},       {"DIAMOND_CONSUME", kDiamondConsume},
      {"HERO_STAR", kHeroStar},           {"NIGHTMARE_STAGE", kHardStageStar},
      {"ACTIVITY_STAGE", kActivityStage}, {"BATTLEVALUE_UP", kBattleValueUp},
      {"COST_COIN", kCostCoin},           {"INFINITE_TOWER", kInfiniteTower},
      {"SECT_LEVEL", kSectLevel}};
  for (const auto& [name, type] : kTypes)
    if (name == getActivityConfig()["type"].view()) return type;
  return std::nullopt;
}

RankActivity::CloseTime RankActivity::getShowCloseTime() const {
  // _closeTime is in milliseconds, but remoteDate takes seconds. Only the date comes from it; the
  // time of day is the configured text.
  const auto date = _world.get<TimeUtil>().remoteDate(_closeTime / 1000);
  return {date.month, date.day, getActivityConfig()["closeTime"].text()};
}

}  // namespace qel
