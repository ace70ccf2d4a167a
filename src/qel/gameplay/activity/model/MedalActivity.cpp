/*
 * Keeps what the server says about the medal and works out the level from it. Only the exp is
 * stored; getLevel takes the costs of the levels off it one after the other, and the progress and
 * the open rewards build on that result. Updates may be partial, so a field that is absent keeps
 * its value, and the two task lists get their own part of each update and each deletion.
 */
#include "qel/gameplay/activity/model/MedalActivity.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"

namespace qel {

void MedalActivity::synchronize(const Value& data) {
  BaseActivity::synchronize(data);
  if (data.contains("exp")) _exp = data["exp"].integer();
  for (const auto& [field, key] :
       {std::pair(&_takenLevel, "taken"), {&_masterTakenLevel, "masterTaken"}, {&_supplyExp, "supply"}})
    if (data.contains(key)) *field = data[key].asInt();
  if (data.contains("isMaster")) _isMaster = data["isMaster"].boolean();
  for (const auto& [payId, times] : data["bought"].members()) _bought.set(std::string(payId), times);
  _daily.synchronize(data["daily"]);
  _week.synchronize(data["week"]);
}

void MedalActivity::syncDeleteData(const Value& deleted) {
  BaseActivity::syncDeleteData(deleted);
  _daily.syncDeleteData(deleted["daily"]);
  _week.syncDeleteData(deleted["week"]);
  for (const auto& [payId, mark] : deleted["bought"].members()) _bought.erase(payId);
}

bool MedalActivity::hasRewardToGet() const {
  return hasMedalReward() || _daily.count(ActivityTaskStatus::kFinishNotGet) > 0 ||
         _week.count(ActivityTaskStatus::kFinishNotGet) > 0;
}

std::string MedalActivity::getTitle() const {
  return _isMaster ? _world.strings().get("Medal_SpecialName") : BaseActivity::getTitle();
}

RowOf<"ActivityMedal"> MedalActivity::getMedalConfig() const { return _world.config().row<"ActivityMedal">(getId()); }

// Levels count from 1 but the list from 0, so the level must be from 1 to getMaxLevel(); 0 would
// turn into a huge index.
RowOf<"ActivityMedalLevel"> MedalActivity::levelRow(int level) const {
  return _world.config().row<"ActivityMedalLevel">(
      getMedalConfig()["Level"].at(static_cast<std::size_t>(level - 1)).view());
}

int MedalActivity::getLevel() const {
  int level = 0;
  // Each row holds the exp for that level alone, not the sum. With costs of 100 and 150, an exp of
  // 120 leaves 20 after level 1 and falls short of level 2; exactly 100 is enough for level 1.
  for (std::int64_t left = _exp; level < getMaxLevel(); ++level)
    if ((left -= levelRow(level + 1)["Exp"].integer(1)) < 0) break;
  return level;
}

double MedalActivity::getLevelProgress() const {
  const int level = getLevel();
  // This has to come before the division below, as the highest level has no next row. With costs
  // of 100 and 150 and an exp of 120, the result is 20 / 150, about 0.13.
  if (level == getMaxLevel()) return 1;
  std::int64_t left = _exp;
  for (int passed = 1; passed <= level; ++passed) left -= levelRow(passed)["Exp"].integer(1);
  return static_cast<double>(left) / levelRow(level + 1)["Exp"].number(1);
}

std::string MedalActivity::getReward(int level, bool gilded) const {
  return (gilded ? levelRow(level)["MasterReward"] : levelRow(level)["Reward"]).text();
}

Rewards MedalActivity::getLevelRewards(int level) const {
  const auto& rewards = _world.get<RewardSystem>();
  std::vector<Rewards> both = {rewards.getContent(getReward(level, false))};
  if (_isMaster) both.push_back(rewards.getContent(getReward(level, true)));
  return RewardSystem::mergeRewards(both);
}

}  // namespace qel
