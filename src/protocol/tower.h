#pragma once

#include <string>

#include "protocol/Ask.h"

namespace qel {
class Team;
}

/// What client and server say to each other about the Hatbox Tower.
///
///   player.tower
///     gameInfo  {floorLevel, status: kClimbing or kAllBeaten}
///     team      {waves: [{position: hero id}], sub: {}}
///     hp        {hero id: 0}: heroes who were beaten today and can't fight any more
///     keys      found on this floor
///     best      the highest floor that was ever reached
///     paid      how many floors have given their reward today
///     day       when today's climb began, in server seconds
///
/// The floor is not part of the player's data: kEnterInfiniteGame answers it, and kSyncActions what has changed.
namespace qel::protocol::tower {

inline const std::string kTower = "player.tower";

inline constexpr int kClimbing = 0;
// All heroes are beaten, so the climb is over until tomorrow.
inline constexpr int kAllBeaten = 1;

struct Entered {
  // The floor, as GridPlay::state gives it.
  Value floor;
  /// Set on the first visit of a day: {floor: where the day's climb begins, rewards, display}. It comes one visit later
  /// when yesterday's last fight is still open, because its result may be on the way.
  Value lift;
  FIELDS(floor, lift)
};
inline constexpr Ask<Nothing, Entered> kEnterInfiniteGame{13230};
/// {actions, number} -> {res, d, display}: see GridPlay.
inline constexpr Ask<Value, Value> kSyncActions{13231};

struct TowerTeam {
  Written<Team> team;
  FIELDS(team)
};
inline constexpr Ask<TowerTeam, TowerTeam> kTeamUp{13232};
/// Saves the strongest team of the heroes who can still fight.
inline constexpr Ask<Nothing, TowerTeam> kAutoTeamUp{13233};

}  // namespace qel::protocol::tower
