#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "common/Value.h"
#include "legs/World.h"

namespace qel {

/// Whether a badge is earned; kUnlockNotSee when it is earned, but the player has not looked at it yet.
enum class BadgeStatus : std::uint8_t { kLock, kUnlock, kUnlockNotSee };

/// A badge of the campaign. Once it is earned, its reward can be claimed.
struct StageBadge {
  std::string id;
  BadgeStatus status = BadgeStatus::kLock;
  bool hasGotReward = false;
};

/// All badges of the campaign, in the order of their table.
class StageBadges {
 public:
  explicit StageBadges(World& world);

  std::vector<StageBadge>& getBadgeList() { return _badges; }
  const std::vector<StageBadge>& getBadgeList() const { return _badges; }
  /// Null for an unknown id.
  StageBadge* getBadgeById(std::string_view id);

  /// Whether screens show the badges. They are hidden once all rewards are claimed and the player has passed some more
  /// maps.
  bool canShow() const;

 private:
  /// `data` is {badgeTaken: {id: when}, rewarded: {id: 1}}. Both parts may be missing.
  void sync(const Value& data);

  World& _world;
  std::vector<StageBadge> _badges;
  Connection _synced;
};

}  // namespace qel
