#pragma once

#include <string_view>

#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/develop/model/sect/SectList.h"

namespace qel {

/// How sects grow: what each step takes and when it is allowed.
class SectGrowth {
 public:
  explicit SectGrowth(World& world) : _world(world) {}

  /// The sect takes pupils: all that it asks of the player is reached.
  bool isOpen(const Sect& sect) const;
  GrowthStep catalogStep(const Sect& sect) const;

  /// The book shows this pose, whether the server has opened it by now or not.
  bool isInCatalog(const Sect& sect, const SectPosture& posture) const;
  /// Where its level brings a new quality, that comes first, for nothing; then the next level.
  GrowthStep postureStep(const SectPosture& posture) const;

  /// The player could pay for a step of its book or of a pose right now.
  bool canGrow(const Sect& sect) const;
  /// The sect with which the player goes on: the first where a pose can grow now, else where the book can. One that was
  /// begun comes before another book.
  const Sect& nextToGrow() const;

  /// Ending the rest of a sect's book (by the sect's id) or of a pose.
  GrowthStep coolDownStep(std::string_view id) const;

 private:
  /// Conditions as Conditionkeeper tests them.
  bool isReached(const Value& conditions) const;
  bool canPractise(const Sect& sect) const;
  World& _world;
};

}  // namespace qel
