#pragma once

#include <string>
#include <vector>

#include "engine/Geometry.h"

namespace qel {

class BaseStage;
class BaseStageMap;
class BaseStagePoint;
class Stages;

/// How a point stands on the map.
enum class PointState { Locked, Open, Passed };
PointState stateOf(const BaseStagePoint& point);

/// Where the player goes on: the first point that is open and not won, else the last one won; null on a map that has
/// no open point yet.
BaseStagePoint* nextPoint(const BaseStageMap& map);
/// Where the player would go on, were there not a level missing for it; null while something can be fought for.
BaseStagePoint* pointAhead(const BaseStageMap& map);
/// The map where the player goes on.
BaseStageMap* nextMap(const BaseStage& stage);

/// Every point of the campaign that there is so far is won.
bool isFinished(const BaseStage& stage);
struct StarCount {
  int held = 0, most = 0;
};
StarCount starsOf(const BaseStage& stage);
/// Where somebody goes on who has finished the play: at the gala, then in the storm, and after both where a star is
/// still missing. Null when nothing is left to be won.
BaseStagePoint* encore(const Stages& stages);

/// The places of so many points among those that a map's scenery has, evenly spread, the last on the last.
std::vector<Vec2> spread(const std::vector<Vec2>& places, int points);

/// Stones of the way between two points, a little apart from both.
std::vector<Vec2> stonesBetween(Vec2 from, Vec2 to);

}  // namespace qel
