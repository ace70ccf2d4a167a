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
/// The next point, if the player's level is too low for it; null when one is open, or the map is locked or passed.
BaseStagePoint* nextLockedByLevel(const BaseStageMap& map);
/// The map where the player goes on.
BaseStageMap* nextMap(const BaseStage& stage);

/// Every point of the campaign that there is so far is won.
bool isFinished(const BaseStage& stage);
struct StarCount {
  int held = 0, most = 0;
};
StarCount starsOf(const BaseStage& stage);
/// The next point for a player who has finished the main campaign: first in the elite campaign, then in the hard one,
/// then where a star is still missing. Null when nothing is left to win.
BaseStagePoint* nextAfterMain(const Stages& stages);

/// Picks `points` of the places on a map's scenery, evenly spread. The last point gets the last place.
std::vector<Vec2> spread(const std::vector<Vec2>& places, int points);

/// The places of the stones on the way between two points, a little apart from both.
std::vector<Vec2> stonesBetween(Vec2 from, Vec2 to);

}  // namespace qel
