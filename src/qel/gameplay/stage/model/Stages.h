#pragma once

#include <string>
#include <string_view>

#include "common/Fields.h"
#include "common/Owner.h"
#include "legs/World.h"
#include "qel/gameplay/stage/model/BaseStage.h"

namespace qel {

/// All campaigns of the player. Follows the player's data by itself.
class Stages {
 public:
  explicit Stages(World& world);

  /// By StageType, which is also the Type of a point's row; null for a kind that is not held here.
  BaseStage* getStage(std::string_view type) const;
  /// In any campaign; null for an unknown id.
  BaseStageMap* getMapById(std::string_view id) const;
  BaseStagePoint* getPointById(std::string_view id) const;
  bool isPass(std::string_view pointId) const;
  /// The player knows all that is open now: only what opens from here on is new.
  void noteOpen();
  /// So many runs the small and the big button sweep at once, by the player's level.
  struct Sweeps {
    int once = 1, many = 1;
    FIELDS(once, many)
  };
  Sweeps sweeps() const;

  /// "The Play 1-8"
  std::string pointNumber(const BaseStagePoint& point) const;

 private:
  World& _world;
  std::vector<std::unique_ptr<BaseStage>> _stages;
  Connection _synced;
};

}  // namespace qel
