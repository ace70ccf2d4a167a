#pragma once

#include <vector>

namespace qel {

class BaseStage;
class BaseStageMap;
class BaseStagePoint;
class EliteStageMap;

/// How many boxes of a map can be opened now: star boxes, boxes beside points, and wandering boxes.
int countReadyBoxes(const BaseStageMap& map);
/// Whether the player can claim anything on a map: a box, a hard point's reward, or today's diamonds of an elite map.
bool hasSomethingToTake(const BaseStageMap& map);
/// Whether the player can claim anything on any map of the campaign.
bool hasSomethingToTake(const BaseStage& stage);

/// The passed elite maps whose diamonds of today the player hasn't taken yet.
std::vector<const EliteStageMap*> mapsWithDiamonds(const BaseStage& elite);

/// Whether the box beside a point can be opened now.
bool hasReadyPointBox(const BaseStagePoint& point);
/// Whether a wandering box stands at the point and can be opened now.
bool hasReadyRunBox(const BaseStagePoint& point);

}  // namespace qel
