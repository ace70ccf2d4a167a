/*
 * Turns the configured hours into a timetable and tells from it the round and stage for any second
 * of the game day. The constructor reads the config once, and the lookups then work on plain
 * seconds. The static helpers convert between server time and the plan's seconds, so a caller
 * passes now() to statusAt() or roundAt().
 */
#include "qel/gameplay/ruxfight/model/RuxFightPlan.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

// Any type but 1 gets the small stake.
const Value& stakeOfBet(World& world, int type) {
  return world.config().constant(type == 1 ? "RUX_GambleSpecialCost" : "RUX_GambleNormalCost");
}

RuxFightPlan::RuxFightPlan(World& world) {
  ConfigReader& config = world.config();
  const auto clock = [&](const char* row, std::size_t at) {
    return static_cast<std::int64_t>(TimeUtil::getSecByString(config.constant(row).at(at).view()));
  };
  applyBegins = clock("RUX_ApplyTime", 0);
  applyEnds = clock("RUX_ApplyTime", 1);
  betsBegin = clock("RUX_GambleTime", 0);
  betsEnd = clock("RUX_GambleTime", 1);
  matchesBegin = applyEnds + config.constant("RUX_MatchStart").integer();
  _lock = config.constant("RUX_LockTime").integer();
  for (const Value& round : config.constant("RUX_Rounds").items()) {
    // Each entry holds an offset from matchesBegin and a duration: with matchesBegin at 36000,
    // {600, 120} gives fights from 36600 to 36720.
    const std::int64_t begin = matchesBegin + round.at(0).integer();
    _rounds.emplace_back(begin, begin + round.at(1).integer());
  }
}

int RuxFightPlan::mostRounds(bool final, std::size_t heroes) {
  constexpr std::size_t kFinalPlaces = (kLastRound - kFristMatchMaxRound) * kFinalTeam;
  const std::size_t places = final ? kFinalPlaces : kFristMatchMaxRound;
  // Rounds up, so that the heroes together can fill all places: 4 heroes for the 9 final places
  // give 3 rounds each. No heroes give 0 instead of a division by zero.
  return heroes ? static_cast<int>((places + heroes - 1) / heroes) : 0;
}

int RuxFightPlan::roundAt(std::int64_t second) const {
  if (second < applyEnds) return 0;
  const auto present = std::ranges::find_if(_rounds, [second](const auto& round) { return second < round.second; });
  // Finds the first round whose fights have not ended, so the rounds must be in order of time.
  // Past the last of 13 rounds the result is 14, which is kOver.
  return static_cast<int>(present - _rounds.begin()) + 1;
}

RuxStatus RuxFightPlan::statusAt(std::int64_t second) const {
  if (second < applyBegins) return RuxStatus::kNotOpen;
  // Signing up counts as the stage until bets close, even if roundAt() already gives 1.
  if (second < betsEnd) return RuxStatus::kApply;
  const int round = roundAt(second);
  if (round >= kOver) return RuxStatus::kShow;
  return round <= kFristMatchMaxRound ? RuxStatus::kFrist : RuxStatus::kFinal;
}

RuxStageTime RuxFightPlan::timesOf(int round) const {
  // at() throws for a round outside the table, such as 0, before the unchecked index below is
  // used.
  const auto& [begin, end] = _rounds.at(static_cast<std::size_t>(round - 1));
  const std::int64_t start = round == 1 ? applyEnds : _rounds[static_cast<std::size_t>(round - 2)].second;
  return {start, begin - _lock, begin, end};
}

std::int64_t RuxFightPlan::today(World& world) { return world.get<TimeUtil>().today(); }

std::int64_t RuxFightPlan::midnight(World& world, std::int64_t day) {
  return day * TimeUtil::kDaySeconds - world.get<TimeUtil>().getRemoteZoneDiff();
}

std::int64_t RuxFightPlan::now(World& world) { return world.get<TimeUtil>().now() - midnight(world, today(world)); }

// Compares days, so a sign-up from an earlier day doesn't count.
bool RuxFightPlan::isListed(World& world) {
  return world.get<PlayerSync>().part("tourData")["day"].integer() == today(world);
}

}  // namespace qel
