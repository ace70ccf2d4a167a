#pragma once

#include <cstdint>
#include <string>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// A hero whom the player may meet in teams. Fights won beside this hero earn rewards.
class TeamBattleCollect {
 public:
  enum class Status { kUnfinish, kFinishNotGet, kDone };
  TeamBattleCollect(World& world, std::string id);

  const std::string& getId() const { return _id; }
  std::string getHeroId() const;
  /// How many of the hero's rewards the player has taken.
  int getLevel() const { return _level; }
  int getMaxLevel() const;
  /// Server milliseconds when the last reward was taken.
  std::int64_t getCompleteTs() const { return _completeTs; }
  int getCount() const { return _count; }
  /// Fights needed for the next reward; after the last reward, those that it needed.
  int getTarget() const;
  std::string getProgressReward() const;
  Status getStatus() const;

 private:
  RowOf<"TeamBattleCollect"> _config;
  const std::string _id;
  int _level, _count;
  std::int64_t _completeTs;
};

}  // namespace qel
