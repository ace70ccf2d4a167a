#pragma once

#include <string>

#include "qel/base/Actor.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"

namespace qel {

/// Recruiting for the screens; the rules are in Recruit.
class RecruitSystem : public Actor {
 public:
  using Actor::Actor;

  bool hasNormalRecruitHeroRedPoint() const;
  bool hasRecruitEquipRedPoint() const;

  /// Draws from a pool; Recruit::lastDraw() then has the result. `savesCoupons`: pays with currency alone.
  void requestRecruit(const std::string& poolId, bool savesCoupons = false);
  void requestFreeDraw(const std::string& poolId);
  void requestOpenRewardBox(int times);
};

}  // namespace qel
