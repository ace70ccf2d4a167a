#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "common/Value.h"
#include "legs/World.h"

namespace qel {

enum class BadgeStatus : std::uint8_t { kLock, kUnlock, kUnlockNotSee };

/// A keepsake of the campaign, with a reward to be taken once it is earned.
struct StageBadge {
  std::string id;
  BadgeStatus status = BadgeStatus::kLock;
  bool hasGotReward = false;
};

/// All keepsakes in the order of their table, as the server tells them.
class StageBadges {
 public:
  explicit StageBadges(World& world);

  std::vector<StageBadge>& getBadgeList() { return _badges; }
  const std::vector<StageBadge>& getBadgeList() const { return _badges; }
  /// Null for an unknown id.
  StageBadge* getBadgeById(std::string_view id);

  /// They are on show until all rewards are taken and the player is some maps further on.
  bool canShow() const;

 private:
  /// Takes what is there: {badgeTaken: {id: when}, rewarded: {id: 1}}.
  void sync(const Value& data);

  World& _world;
  std::vector<StageBadge> _badges;
  Connection _synced;
};

}  // namespace qel
