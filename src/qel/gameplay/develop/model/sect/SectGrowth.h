#pragma once

#include <string_view>

#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/develop/model/sect/SectList.h"

namespace qel {

/// How sects grow: what each step takes and when it is allowed.
class SectGrowth {
 public:
  explicit SectGrowth(World& world) : _world(world) {}

  /// Whether the player meets all conditions of the sect.
  bool isOpen(const Sect& sect) const;
  GrowthStep catalogStep(const Sect& sect) const;

  /// Whether the catalog's level is high enough for the posture, even if the server has not opened it yet.
  bool isInCatalog(const Sect& sect, const SectPosture& posture) const;
  /// The next quality where one is due, which costs nothing; else the next level.
  GrowthStep postureStep(const SectPosture& posture) const;

  /// Whether the catalog or a posture can be raised and paid now.
  bool canGrow(const Sect& sect) const;
  /// The sect to show first: the first where a posture can be raised now, else the first where the catalog can. So a
  /// sect that was begun comes before a new one.
  const Sect& nextToGrow() const;

  /// Ends the cool-down of a sect's catalog (`id` of the sect) or of a posture.
  GrowthStep coolDownStep(std::string_view id) const;

 private:
  /// Conditions as Conditionkeeper tests them.
  bool isReached(const Value& conditions) const;
  /// Whether a posture of the sect can be raised and paid now.
  bool canRaisePosture(const Sect& sect) const;
  World& _world;
};

}  // namespace qel
