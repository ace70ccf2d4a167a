#pragma once

#include "qel/gameplay/stage/model/BaseStagePoint.h"

namespace qel {

/// A point of the elite campaign. The player can fight there only a few times a day.
class EliteStagePoint : public BaseStagePoint {
 public:
  EliteStagePoint(World& world, std::string id, int index, const BaseStageMap& owner)
      : BaseStagePoint(world, "StagePoint", std::move(id), index, owner) {}
  /// How many fights are left today.
  int getChallengeTimes() const;
  /// How often the player has bought more fights today.
  int getResetTimes() const { return _resetTimes; }
  /// The price of more fights, in diamonds; null when no more are sold today.
  const Value& getResetPrice() const;
  bool canWipeOnce() const override;
  std::string getPointDetailViewName() const override { return "ElitePointDetailView"; }
  void sync(const Value& data) override;

 private:
  int _usedTimes = 0;
  int _resetTimes = 0;
};

}  // namespace qel
