/*
 * Holds the player's combat, places and the ranking as last sent, and measures them against the
 * tiers in the activity's settings. Tiers are built and sorted anew at each call, so
 * getTaskDoneIndex and getTaskList agree on the order.
 */
#include "qel/gameplay/activity/model/BattleValueActivity.h"

#include <algorithm>

#include "common/OneOf.h"
#include "common/Steps.h"
#include "legs/World.h"

namespace qel {

void BattleValueActivity::synchronize(const Value& data) {
  BaseActivity::synchronize(data);
  if (data["rank"].contains("lb")) {
    // A ranking that arrives replaces the old one whole; without clearing, places that no longer
    // exist would stay in the map.
    _rankList.clear();
    for (const Value& row : data["rank"]["lb"].items()) {
      BaseRankRecord record;
      record.synchronize(row);
      _rankList[record.getRank()] = record;
    }
  }
  if (data.contains("curRank")) _curRank = data["curRank"].asInt();
  if (data.contains("curScore")) _curCombat = data["curScore"].number();
  if (data.contains("closeTime")) _closeTime = data["closeTime"].integer();
  if (data.contains("combatRank")) _combatRank = data["combatRank"].asInt();
}

std::vector<BattleValueActivity::Tier> BattleValueActivity::getTaskList() const {
  const Value& goals = getActivityConfig()["taskGoal"];
  std::vector<Tier> tiers;
  for (std::size_t i = 0; i < goals.size(); ++i) {
    // Goal and reward are joined by their position in two separate lists, so this must happen
    // before the sort.
    Tier tier{goals.at(i)["score"].number(), std::nullopt, getActivityConfig()["taskReward"].at(i).text()};
    if (goals.at(i).contains("rank")) tier.rank = goals.at(i)["rank"].asInt();
    tiers.push_back(std::move(tier));
  }
  std::ranges::stable_sort(tiers, [](const Tier& one, const Tier& other) { return one.target > other.target; });
  return tiers;
}

// Takes the first tier whose demands are all met. With tiers 300 (place 10 or better), 200 and
// 100, a player with combat 350 in place 20 fails the first and gets 2. While the place is
// unknown, tiers that ask for one count as not reached.
int BattleValueActivity::getTaskDoneIndex() const {
  int place = 0;
  for (const Tier& tier : getTaskList()) {
    ++place;
    if (_curCombat >= tier.target && (!tier.rank || (_combatRank && *_combatRank <= *tier.rank))) return place;
  }
  return 0;
}

Value BattleValueActivity::getCombatLineByIndex(std::size_t index) const {
  if (index == 0) return {};
  return stepAt(getActivityConfig()["bottomLine"], static_cast<std::int64_t>(index) - 1);
}

std::string BattleValueActivity::getBubbleText() const {
  const Value& words = getActivityConfig()["randomWords"];
  if (words.size() == 0) return {};
  return oneOf(_world.random(), words).text();
}

}  // namespace qel
