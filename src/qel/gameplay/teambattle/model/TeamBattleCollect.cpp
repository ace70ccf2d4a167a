#include "qel/gameplay/teambattle/model/TeamBattleCollect.h"

#include <algorithm>

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

TeamBattleCollect::TeamBattleCollect(World& world, std::string id)
    : _config(world.config().row<"TeamBattleCollect">(id)), _id(std::move(id)) {
  const Value& known = world.get<PlayerSync>().part("tbInfo")["collect"][_id];
  _level = stepsOf(known["level"]);
  _count = known["count"].asInt();
  _completeTs = known["completeTs"].integer();
}

std::string TeamBattleCollect::getHeroId() const { return _config["HeroID"].text(); }
int TeamBattleCollect::getMaxLevel() const { return _config["MaxLevel"].asInt(); }

int TeamBattleCollect::getTarget() const {
  const Value& steps = _config["CollectProgress"];
  return steps.at(std::min<std::size_t>(static_cast<std::size_t>(_level), steps.size() - 1)).asInt();
}

std::string TeamBattleCollect::getProgressReward() const {
  const Value& rewards = _config["ProgressReward"];
  return rewards.at(std::min<std::size_t>(static_cast<std::size_t>(_level), rewards.size() - 1)).text();
}

TeamBattleCollect::Status TeamBattleCollect::getStatus() const {
  if (_level >= getMaxLevel()) return Status::kDone;
  return _count >= getTarget() ? Status::kFinishNotGet : Status::kUnfinish;
}

}  // namespace qel
