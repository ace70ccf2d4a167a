#pragma once

#include <cstdint>
#include <string>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// A hero to be met in Four Hands: the more fights are won beside it, the more there is to take.
class TeamBattleCollect {
 public:
  enum class Status { kUnfinish, kFinishNotGet, kDone };
  TeamBattleCollect(World& world, std::string id);

  const std::string& getId() const { return _id; }
  std::string getHeroId() const;
  /// How many of its rewards were taken.
  int getLevel() const { return _level; }
  int getMaxLevel() const;
  /// Server milliseconds of the last one.
  std::int64_t getCompleteTs() const { return _completeTs; }
  int getCount() const { return _count; }
  /// Fights for the next reward, or for the last one.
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
