/*
 * Keeps the points and rewards for tasks on the Moth Map in two records at once, one for the map
 * and one for all maps together. Deeds go to a TaskBook, and comparing the tasks before and after
 * shows which ones have just been completed; their points are added to both records. The points
 * are never spent: a reward asks for a total and is marked as taken. begin() has to come first for
 * a map, because it creates the records that the other methods read.
 */
#include "server/features/myth/MythAchievements.h"

#include <ranges>
#include <set>
#include <string>

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "protocol/myth.h"
#include "qel/gameplay/myth/model/MythMapRow.h"
#include "qel/gameplay/task/model/TaskModel.h"
#include "server/core/Goods.h"
#include "server/features/task/TaskBook.h"

namespace qel {
namespace {

using protocol::myth::mythPath;
namespace codes = protocol::develop;

// An empty `map` stands for all maps together, here and in the methods below: "" leads to
// "globalDp", "MM01" to "mapDps.MM01".
std::string progressPath(const std::string& map) { return mythPath(map.empty() ? "globalDp" : "mapDps." + map); }
TaskBook bookOf(const std::string& map) { return {"MythDPTask", progressPath(map) + ".tasks."}; }
bool isDone(const Value& task) { return task["taskStatus"].integer() == static_cast<int>(TaskStatus::kFinishNotGet); }

/// The ids of the rewards for a map's points, "MM01_DpReward_1" and so on; those for all maps begin with "Main".
Value rewardIdsOf(ConfigReader& config, const std::string& map) {
  Value prizes = Value::list();
  // The underscore after the map's name keeps a name that begins another one from matching its
  // rewards. The order of the ids in the table becomes the numbering that take() uses.
  const std::string beginning = (map.empty() ? "Main" : map) + "_DpReward_";
  for (const std::string& id : config.getKeysOfTable("MythDPReward"))
    if (id.starts_with(beginning)) prizes.push(id);
  return prizes;
}

}  // namespace

void MythAchievements::begin(const std::string& map) {
  ConfigReader& config = _player.world().config();
  for (const std::string& progress : {std::string(), map}) {
    const std::string path = progressPath(progress);
    // An existing record is left alone, so entering again costs neither points nor taken rewards,
    // and a second map does not reset the record for all maps.
    if (_player.at(path).isMap()) continue;
    _player.set(
        path,
        Value::map({{"score", 0}, {"rewardList", rewardIdsOf(config, progress)}, {"takenRewards", Value::map()}}));
  }
  for (const std::string& task : config.row<MythMapRow>(map).dPTask) bookOf(map).begin(_player, task);
}

std::vector<Value> MythAchievements::count(const std::string& map, const Deed& deed) {
  const Value before = _player.at(progressPath(map) + ".tasks");
  bookOf(map).count(_player, deed);
  return score(map, before);
}

/// Adds the points of all tasks that are done now and were not in `before`, and returns these tasks.
std::vector<Value> MythAchievements::score(const std::string& map, const Value& before) {
  std::vector<Value> done;
  const Value now = _player.at(progressPath(map) + ".tasks");
  for (const auto& [id, task] : now.members()) {
    // A task counts just at the moment when it becomes done, so its points are added once however
    // often later deeds touch it. One that was not in `before` passes as not done.
    if (!isDone(task) || isDone(before[id])) continue;
    const double points = _player.world().config().row<"MythDPTask">(id)["Score"].number();
    for (const std::string& progress : {std::string(), map}) _player.add(progressPath(progress) + ".score", points);
    Value told = task["taskValues"]["0"];
    told.set("id", id);
    done.push_back(std::move(told));
  }
  return done;
}

std::vector<Value> MythAchievements::countPassed(const std::string& map, const Value& schedule) {
  const Value before = _player.at(progressPath(map) + ".tasks");
  // An entry counts for all tasks that ask for the same deed, so each deed is counted once: by its last entry, which
  // brings most.
  std::set<std::vector<std::string>> counted;
  for (const Value& entry : std::views::reverse(schedule.items())) {
    const Value condition = _player.world().config().row<"MythDPTask">(entry["id"].view())["Condition"].at(0);
    // The kind of deed and its parameters together form the key. If entries for the same deed
    // bring 1, 3 and 5, going backwards meets 5 first and skips the others.
    std::vector<std::string> deed{condition["conditionType"].text()};
    for (const Value& one : condition["params"].items()) deed.push_back(one.text());
    // The deed is marked before the roll, so when the last entry fails its chance, the earlier
    // ones don't get another. An entry without a rate has the rate 1.
    if (!counted.insert(deed).second || _player.world().random().rand() >= entry["rate"].number(1)) continue;
    bookOf(map).count(
        _player, {.kind = deed.front(), .times = entry["amount"].number(), .with = {deed.begin() + 1, deed.end()}});
  }
  return score(map, before);
}

Answer MythAchievements::take(const std::string& map, int index) {
  const std::string path = progressPath(map), place = std::to_string(index);
  // The name becomes part of a path whose levels are separated by dots, so a dot in it would lead
  // to another place in the player's data.
  if (map.find('.') != std::string::npos || !_player.at(path).isMap()) return Answer::refuse(codes::kBadRequest);
  const Value progress = _player.at(path);
  if (index < 1 || index > static_cast<int>(progress["rewardList"].size())) return Answer::refuse(codes::kBadRequest);
  if (progress["takenRewards"].has(place)) return Answer::refuse(codes::kAlreadyDone);
  const std::string id = progress["rewardList"].at(static_cast<std::size_t>(index) - 1).text();
  const auto prize = _player.world().config().row<"MythDPReward">(id);
  if (!prize.isMap() || progress["score"].number() < prize["ScoreCondition"].number())
    return Answer::refuse(codes::kConditionMissing);
  // The mark is what keeps the reward from being given twice; the score stays as it is and goes on
  // counting towards higher rewards.
  _player.set(path + ".takenRewards." + place, 1);
  // A skill is no item: it is noted under "dpSkills", and the list of rewards stays empty.
  if (prize["Type"].view() == "SKILL") {
    _player.set(mythPath("dpSkills." + prize["Value"].text()), 1);
    return Value::map({{"rewards", Value::list()}, {"skill", prize["Value"]}});
  }
  return Value::map({{"rewards", giveReward(_player, prize["Value"].view())}});
}

}  // namespace qel
