#pragma once

#include <string>
#include <vector>

#include "engine/Geometry.h"

namespace qel {

class BaseStage;
class BaseStageMap;
class BaseStagePoint;
class Stages;

/// The state of a point on the map: locked, open for its first victory, or won.
enum class PointState { Locked, Open, Passed };
PointState stateOf(const BaseStagePoint& point);

/// The point where the player goes on: the first open point that is not won yet, or else the last point that is won.
/// Null on a map that has no open point yet.
BaseStagePoint* nextPoint(const BaseStageMap& map);
/// The next point, if the player's level is too low for it. Null when the next point is open, or when the map is locked
/// or passed.
BaseStagePoint* nextLockedByLevel(const BaseStageMap& map);
/// The map where the player goes on.
BaseStageMap* nextMap(const BaseStage& stage);

/// Whether the player has won every point of the campaign.
bool isFinished(const BaseStage& stage);
/// How many stars the player has in a campaign, and how many there are.
struct StarCount {
  int held = 0, most = 0;
};
StarCount starsOf(const BaseStage& stage);
/// The next point for a player who has finished the main campaign: first in the elite campaign, then in the hard one,
/// then where a star is still missing. Null when nothing is left to win.
BaseStagePoint* nextAfterMain(const Stages& stages);

/// Chooses one of the places on a map's scenery for each of so many points, evenly spread. The last point gets the last
/// place.
std::vector<Vec2> spread(const std::vector<Vec2>& places, int points);

/// The positions of the stepping stones between two points of the map.
std::vector<Vec2> stonesBetween(Vec2 from, Vec2 to);

}  // namespace qel
