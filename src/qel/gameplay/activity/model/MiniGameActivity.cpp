/*
 * Merges partial updates into the counters of the game, and works out the price of a further play
 * and the lists of goals from the settings when asked. The goals themselves are tasks that
 * TaskActivity keeps; the lists here only point to them.
 */
#include "qel/gameplay/activity/model/MiniGameActivity.h"

#include <algorithm>

#include "common/Fields.h"
#include "common/Steps.h"
#include "qel/gameplay/minigame/model/MiniGameConfig.h"

namespace qel {

void MiniGameActivity::synchronize(const Value& data) {
  TaskActivity::synchronize(data);
  for (const auto& [field, key] : {std::pair(&_curTimes, "curTimes"),
                                   {&_buyTimes, "buyTimes"},
                                   {&_highestScore, "highestScore"},
                                   {&_totalScore, "totalScore"}})
    if (data.contains(key)) *field = data[key].asInt();
  // The board number never falls below 1, whatever the update holds.
  if (data.contains("step")) _step = std::max(1, stepsOf(data["step"]));
  // Amounts are set item by item, so items that the update leaves out keep theirs.
  for (const auto& [code, amount] : data["dailyReward"].members()) _dailyReward.set(code, amount);
  if (data.contains("nextFree")) _nextFree = data["nextFree"].boolean();
  if (data.contains("isLimitReward")) _isLimitReward = data["isLimitReward"].boolean();
}

std::string MiniGameActivity::getSwitch() const {
  return getActivityConfig()["MiniGameConfig"]["type"].view() == MiniGameType::kPlumber ? "closePlumber" : "";
}

Amount MiniGameActivity::getCost() const {
  const Value &cost = getActivityConfig()["cost"], &amount = cost["amount"];
  // The number of plays bought so far picks the price from a list; a plain number is the price of
  // every play.
  return {cost["id"].text(), (amount.isList() ? stepAt(amount, _buyTimes) : amount).integer()};
}

std::vector<const ActivityTask*> MiniGameActivity::tasksOf(const char* setting) const {
  std::vector<const ActivityTask*> list;
  // Ids without a task are left out, so the list can be shorter than the setting.
  for (const Value& id : getActivityConfig()[setting].items())
    if (const ActivityTask* task = getTaskById(id.view())) list.push_back(task);
  const auto target = [](const ActivityTask* task) {
    const auto& values = task->getTaskValueList();
    return values.empty() ? 0 : values.front().targetValue;
  };
  // Tasks with the same goal keep their order from the settings; a task without values counts as
  // goal 0 and comes first.
  std::ranges::stable_sort(list, [&](const auto* one, const auto* other) { return target(one) < target(other); });
  return list;
}

}  // namespace qel
