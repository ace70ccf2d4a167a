#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/stage/model/StageBadges.h"

namespace qel {

/// The badges of the campaign as screens need them: which badges are new, which the player has seen on this device, and
/// the request for a badge's reward.
class StageBadgeSystem : public Actor {
 public:
  explicit StageBadgeSystem(Client& client);

  /// Badges that the player has not looked at yet have the status kUnlockNotSee.
  const std::vector<StageBadge>& getBadgeList();
  /// Marks all badges as looked at.
  void resetBadgesStatus();
  /// The ids of badges earned since the last call.
  std::vector<std::string> takeNewBadges() { return std::exchange(_new, {}); }

  /// Whether a badge's reward can be claimed.
  bool hasRedPoint() const;
  /// The rewards of all badges together.
  Rewards getRewardList() const;
  bool canShow() const { return badges().canShow(); }
  void requestGetBadgeReward(const std::string& badge, std::function<void(const Rewards&)> done);

 private:
  StageBadges& badges() const { return world().get<StageBadges>(); }
  std::vector<std::string> _new;
  // The ids of all badges that the player has earned.
  std::set<std::string, std::less<>> _known;
  // Whether the player has entered the game. Badges that come before that are not new.
  bool _playing = false;
};

}  // namespace qel
