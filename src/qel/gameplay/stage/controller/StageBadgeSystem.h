#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/stage/model/StageBadges.h"

namespace qel {

/// The keepsakes for the screens: which are new, which have been seen on this device, and the request for a reward.
class StageBadgeSystem : public Actor {
 public:
  explicit StageBadgeSystem(Client& client);

  /// With those marked that the player has not looked at yet.
  const std::vector<StageBadge>& getBadgeList();
  /// The player has looked at all of them.
  void resetBadgesStatus();
  /// Earned since the last time somebody asked.
  std::vector<std::string> takeNewBadges() { return std::exchange(_new, {}); }

  bool hasRedPoint() const;
  /// What all of them bring together.
  Rewards getRewardList() const;
  bool canShow() const { return badges().canShow(); }
  void requestGetBadgeReward(const std::string& badge, std::function<void(const Rewards&)> done);

 private:
  StageBadges& badges() const { return world().get<StageBadges>(); }
  std::vector<std::string> _new;
  std::set<std::string, std::less<>> _known;
  bool _playing = false;
};

}  // namespace qel
