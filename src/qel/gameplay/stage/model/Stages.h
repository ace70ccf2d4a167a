#pragma once

#include <string>
#include <string_view>

#include "common/Fields.h"
#include "common/Owner.h"
#include "legs/World.h"
#include "qel/gameplay/stage/model/BaseStage.h"

namespace qel {

/// All campaigns of the player. They are updated whenever the player's data changes.
class Stages {
 public:
  explicit Stages(World& world);

  /// `type` is a StageType, as in the column Type of a point's row. Null for kAdventure, which is a feature of its own.
  BaseStage* getStage(std::string_view type) const;
  /// A map of any campaign; null for an unknown id.
  BaseStageMap* getMapById(std::string_view id) const;
  /// A point of any campaign; null for an unknown id.
  BaseStagePoint* getPointById(std::string_view id) const;
  bool isPass(std::string_view pointId) const;
  /// Marks all open points as known to the player, so that only points that open later count as new.
  void noteOpenPoints();
  /// How many fights the small and the big sweep button do at once, by the player's level.
  struct Sweeps {
    int once = 1, many = 1;
    FIELDS(once, many)
  };
  /// The numbers for the player's present level.
  Sweeps sweeps() const;

  /// The point's number as players read it: "The Play 1-8".
  std::string pointNumber(const BaseStagePoint& point) const;

 private:
  World& _world;
  std::vector<std::unique_ptr<BaseStage>> _stages;
  Connection _synced;
};

}  // namespace qel
