/*
 * Works out the player's season, grade, tries, cheers and prizes from two sources: the synced part
 * "crossArena" and the config. Nothing is cached here, so each call reflects the latest sync and
 * the current time. The season's state follows from the clock, and the prize lists are built anew
 * and sorted, which the red points rely on.
 */
#include "qel/gameplay/crossarena/model/CrossArena.h"

#include <algorithm>
#include <tuple>

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "legs/ResetRow.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {
namespace {

std::vector<CrossArenaPrize> inOrder(std::vector<CrossArenaPrize> rewards) {
  // Sorts by state, then by goal. waits() looks at the first entry only, so kRewardTrue has to
  // stay the smallest of the states. A prize for 30 points that can be taken thus comes before one
  // for 10 that has been.
  std::ranges::stable_sort(rewards, [](const CrossArenaPrize& a, const CrossArenaPrize& b) {
    return std::tuple(a.state, a.goal) < std::tuple(b.state, b.goal);
  });
  return rewards;
}

// Whether a reward of a sorted list can be taken: such rewards come first.
bool waits(const std::vector<CrossArenaPrize>& rewards) {
  return !rewards.empty() && rewards.front().state == CrossArenaRewardState::kRewardTrue;
}

}  // namespace

const Value& CrossArena::data() const { return _world.get<PlayerSync>().part("crossArena"); }

const Value& CrossArena::constant(std::string_view name) const {
  // The prefix is added here: "BuyCost" reads "CrossArena_BuyCost".
  return _world.config().constant("CrossArena_" + std::string(name));
}

// --- season

std::int64_t CrossArena::startOf(World& world, const ArenaSeason& season) {
  // The config gives hours, the season seconds: 6 hours add 21600 to `begins`.
  return season.begins + world.config().row<"CrossArenaSeason">(season.id)["PrepareHours"].integer() * 3600;
}

CrossArenaState CrossArena::stateOf(World& world, const ArenaSeason& season) {
  const std::int64_t now = world.get<TimeUtil>().now();
  // Each phase includes its first second and excludes its last: at `rests` the rest has begun, and
  // at `ends` the season is over. The order of the tests matters, since the last line presumes a
  // time before the rest.
  if (now < season.begins || now >= season.ends) return CrossArenaState::kInvalid;
  if (now >= season.rests) return CrossArenaState::kRest;
  return now < startOf(world, season) ? CrossArenaState::kPrepare : CrossArenaState::kChallenge;
}

std::int64_t CrossArena::getRemainTime() const {
  const ArenaSeason season = getSeason();
  const CrossArenaState state = getSeasonStatus();
  const std::int64_t now = _world.get<TimeUtil>().now();
  // Counts down to the end of the current phase. During the preparation and outside a season it is
  // 0.
  return state == CrossArenaState::kChallenge ? season.rests - now
         : state == CrossArenaState::kRest    ? season.ends - now
                                              : 0;
}

// --- grade

int CrossArena::getPromoteWinTimes() const { return constant("PromoteContinueWin").asInt(); }

bool CrossArena::isCanPromote(CrossArenaGrades::Place place) const {
  // Neither a player without a grade nor one in the top grade can move up.
  if (place.stage == 0 || place.stage == _grades.getTopGradeId()) return false;
  // Either way is enough. If the grade's condition is 10, rank 10 qualifies at once, while rank 11
  // needs the wins.
  return getGradeWinTimes() >= getPromoteWinTimes() || place.rank <= _grades.getPromoteCondition(place.stage);
}

// --- tries

int CrossArena::getMaxChallengeTimes() const {
  return static_cast<int>(_world.config().row<ResetRow>("CrossArena_DailyChallengeReset").resetValue());
}

int CrossArena::getBuyChallengeCost(int times) const { return stepAt(constant("BuyCost"), times).asInt(); }

int CrossArena::getFightScore(bool won) const { return constant(won ? "WinScore" : "LoseScore").asInt(); }

// --- cheers

int CrossArena::getMaxBoostTimes() const { return static_cast<int>(constant("BoostCost").size()); }

CrossArena::Boost CrossArena::getBoost() const {
  // getBoostTimes() counts the cheers that are left, so the difference is the number used and thus
  // the index of the next price. With 3 prices, 3 left gives index 0 and 1 left gives index 2. The
  // clamp keeps a surplus of cheers from turning into a huge unsigned index.
  const auto next = static_cast<std::size_t>(std::max(getMaxBoostTimes() - getBoostTimes(), 0));
  return {constant("BoostCost").at(next).asInt(), constant("BoostGold").at(next).asInt()};
}

// --- rewards

std::vector<CrossArenaPrize> CrossArena::getListRewardIntegral() const {
  std::vector<CrossArenaPrize> rewards;
  for (const Value& box : constant("DailyScoreReward").items()) {
    CrossArenaPrize reward{box["score"].asInt(), box["reward"].text()};
    // Taken boxes are listed under their score as text. This test comes first, because a taken box
    // still has its score reached.
    if (data()["boxes"].has(std::to_string(reward.goal)))
      reward.state = CrossArenaRewardState::kRewarded;
    else if (reward.goal <= getTodayScore())
      reward.state = CrossArenaRewardState::kRewardTrue;
    rewards.push_back(std::move(reward));
  }
  return inOrder(std::move(rewards));
}

std::vector<CrossArenaPrize> CrossArena::getListRewardLevel() const {
  std::vector<CrossArenaPrize> rewards;
  // Grades are numbered from 1, as 0 means none.
  for (int stage = 1; stage <= _grades.getTopGradeId(); ++stage) {
    const auto row = _grades.row(stage);
    CrossArenaPrize reward{stage, row["OnceReward"].text(), row["OnceRewardTimes"].asInt()};
    // A grade's prize needs both the grade and enough fights. The highest grade counts, not the
    // current one, so a descent doesn't take a prize away.
    if (data()["grades"].has(std::to_string(stage)))
      reward.state = CrossArenaRewardState::kRewarded;
    else if (stage <= getHighestGrade() && reward.needChangeTimes <= getTotalChallengeTimes())
      reward.state = CrossArenaRewardState::kRewardTrue;
    rewards.push_back(std::move(reward));
  }
  return inOrder(std::move(rewards));
}

bool CrossArena::haveRewardIntegralRedPoint() const { return waits(getListRewardIntegral()); }
bool CrossArena::haveRewardGradeRedPoint() const { return waits(getListRewardLevel()); }
// This prize can wait during the rest only, until "town" appears in the synced data.
bool CrossArena::haveRewardManito() const { return getSeasonStatus() == CrossArenaState::kRest && !data().has("town"); }

}  // namespace qel
