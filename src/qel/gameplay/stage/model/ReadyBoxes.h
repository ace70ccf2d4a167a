#pragma once

#include <vector>

namespace qel {

class BaseStage;
class BaseStageMap;
class BaseStagePoint;
class EliteStageMap;

/// Boxes of a map that can be opened now: for its stars, at its points, and on legs.
int countReadyBoxes(const BaseStageMap& map);
/// Such a box waits there; in Storm Night what a fight has earned, at the Gala what the audience throws today.
bool hasSomethingToTake(const BaseStageMap& map);
/// On any of its maps.
bool hasSomethingToTake(const BaseStage& stage);

/// Won evenings of the Gala whose audience has thrown something today that still lies there.
std::vector<const EliteStageMap*> thrownAt(const BaseStage& gala);

/// The box that stands beside a point by itself.
bool hasReadyPointBox(const BaseStagePoint& point);
/// A box with legs rests there.
bool hasReadyRunBox(const BaseStagePoint& point);

}  // namespace qel
