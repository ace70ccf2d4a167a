/*
 * Reads the club bosses, their opening hours and their rewards from config, and compares them with
 * the state in a ClubBoss. The bosses form a chain that starts at ClubBossInitialPoint and goes on
 * through NextPoint. getAllReward walks this chain and asks getPointReward about each boss, until
 * one is neither passed nor being fought. No results are kept between calls, so an answer holds
 * only for the state and time at which it was asked.
 */
#include "qel/gameplay/club/model/ClubBossRules.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "protocol/club.h"

namespace qel {

using protocol::club::kFullBossHealth;

RowOf<"ClubStagePoint"> ClubBossRules::getPoint(std::string_view pointId) const {
  return _world.config().row<"ClubStagePoint">(pointId);
}

std::vector<std::string> ClubBossRules::getClubBossPoint() const {
  std::vector<std::string> points;
  std::string next = _world.config().constant("ClubBossInitialPoint").text();
  // The search in `points` ends a chain that leads back to an earlier boss, which would otherwise
  // loop forever.
  while (!next.empty() && std::ranges::find(points, next) == points.end()) {
    points.push_back(next);
    // NextPoint is a list, but only its first entry is followed. An empty text there ends the
    // chain.
    next = getPoint(next)["NextPoint"].at(0).text();
  }
  return points;
}

int ClubBossRules::getOpenLevel() const {
  const std::string first = _world.config().constant("ClubBossInitialPoint").text();
  // The first boss's level stands for the whole chain; OpenLevel of later bosses isn't read here.
  return _world.config().requireRow<"ClubStagePoint">(first)["OpenLevel"].asInt();
}

int ClubBossRules::getDailyTimes() const { return _world.config().constant("ClubBossDailyTimesShow").asInt(); }

ClubBossRules::Window ClubBossRules::getWindow() const {
  const auto& time = _world.get<TimeUtil>();
  const std::int64_t now = time.now();
  // The weekday is looked up as text. On a closed day `open` is false too, so callers may test
  // `open` alone.
  if (!_world.config().constant("ClubBossOpenDate").has(std::to_string(time.getWeek(now)))) return {false, false};
  const Value& hours = _world.config().constant("ClubBossOpenTime");
  // Both ends count as open. Both are times of the present day, so the first must not be later
  // than the second.
  return {true, time.todayAt(hours.at(0).view()) <= now && now <= time.todayAt(hours.at(1).view())};
}

// A difference of exactly kDaySeconds still waits.
bool ClubBossRules::isWaitOver(std::int64_t lastJoinTime, int joinedClubCount) const {
  // A join time far in the future comes from a wrong clock, and must not keep the player waiting.
  return joinedClubCount == 1 || std::abs(_world.get<TimeUtil>().now() - lastJoinTime) > TimeUtil::kDaySeconds;
}

std::optional<std::vector<ClubBossReward>> ClubBossRules::getPointReward(const ClubBoss& boss,
                                                                         std::string_view pointId) const {
  const bool passed = boss.passedPoints.contains(pointId);
  // Without the test for an empty id, "" would match a state in which no boss is current. A
  // negative hpPct also means that the boss isn't being fought.
  const bool current = !pointId.empty() && boss.currPoint.id == pointId && boss.currPoint.hpPct >= 0;
  // No value means "not reached", which ends the walk in getAllReward. An empty list means that
  // nothing is left to take.
  if (!passed && !current) return {};
  const auto point = getPoint(pointId);
  const Strings& strings = _world.strings();
  std::vector<ClubBossReward> rewards;
  const auto add = [&](std::string key, std::string what, const Value& reward) {
    if (boss.rewardTaken.contains(key)) return;
    rewards.push_back({.key = std::move(key),
                       .enemyName = point["EnemyName"].text(),
                       .rewardDesT = std::move(what),
                       .rewardDesB = strings.get("Club_Boss_UI29"),
                       .rewardId = reward.text(),
                       .pointHead = point["PointHead"].text(),
                       .pass = passed});
  };
  if (passed) {
    // The key is the same for the first and the normal reward, so only one of them can be offered
    // until rewardTaken loses that key.
    const bool again = boss.firstPassRewardTaken.contains(pointId);
    add(std::string(pointId), strings.get(again ? "Club_Boss_UI28" : "Club_Boss_UI66"),
        (again ? point["NormalReward"] : point["FirstReward"]));
  }
  const Value &steps = point["ProgressPoint"], &gifts = point["ProgressReward"];
  for (std::size_t i = 0; i < gifts.size(); ++i) {
    // In whole numbers, so that 7,000 left and a step of 0.3 are equal.
    const auto step = static_cast<int>(std::lround(steps.at(i).number(1) * kFullBossHealth));
    // The damage must exceed the step. With full health of 10,000 and a step of 0.3, 7,000 left is
    // not enough, but 6,999 is; the text then shows 100 - 3000 / 100 = 70. A passed boss gives all
    // steps, since currPoint may by then be another boss.
    if (passed || kFullBossHealth - boss.currPoint.hpPct > step)
      add(std::string(pointId) + "_" + std::to_string(i + 1),
          strings.get("Club_Boss_UI45", Value::map({{"pct", 100 - step / 100}})), gifts.at(i));
  }
  return rewards;
}

std::vector<ClubBossReward> ClubBossRules::getAllReward(const ClubBoss& boss) const {
  std::vector<ClubBossReward> all;
  int level = 0;
  for (const std::string& point : getClubBossPoint()) {
    // Counted before the rewards are read, so a boss whose rewards are all taken still uses up its
    // number.
    ++level;
    const auto rewards = getPointReward(boss, point);
    if (!rewards) break;
    for (ClubBossReward reward : *rewards) {
      reward.level = level;
      all.push_back(std::move(reward));
    }
  }
  return all;
}

}  // namespace qel
