/*
 * Joins a row of the collection table with the player's progress on it and derives the status from
 * both. The progress is read once, in the constructor, so an object doesn't follow later
 * synchronizations.
 */
#include "qel/gameplay/teambattle/model/TeamBattleCollect.h"

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

TeamBattleCollect::TeamBattleCollect(World& world, std::string id)
    : _config(world.config().row<"TeamBattleCollect">(id)), _id(std::move(id)) {
  // `id` has been moved from by now, so the key has to be `_id`.
  const Value& known = world.get<PlayerSync>().part("tbInfo")["collect"][_id];
  _level = stepsOf(known["level"]);
  _count = known["count"].asInt();
  _completeTs = known["completeTs"].integer();
}

std::string TeamBattleCollect::getHeroId() const { return _config["HeroID"].text(); }
int TeamBattleCollect::getMaxLevel() const { return _config["MaxLevel"].asInt(); }

int TeamBattleCollect::getTarget() const { return stepAt(_config["CollectProgress"], _level).asInt(); }

std::string TeamBattleCollect::getProgressReward() const { return stepAt(_config["ProgressReward"], _level).text(); }

TeamBattleCollect::Status TeamBattleCollect::getStatus() const {
  // The top level is tested first, so the count no longer matters there. Below it, a target of 5
  // is unfinished at 4 and ready to collect at 5.
  if (_level >= getMaxLevel()) return Status::kDone;
  return _count >= getTarget() ? Status::kFinishNotGet : Status::kUnfinish;
}

}  // namespace qel
