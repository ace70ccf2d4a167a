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
///     keys      the keys that the player has found on this floor
///     best      the highest floor that was ever reached
///     paid      how many floors have given their reward today
///     day       when today's run began, in server seconds
///
/// The floor is not part of the player's data: kEnterInfiniteGame answers it, and kSyncActions what has changed.
namespace qel::protocol::tower {

inline const std::string kTower = "player.tower";

// At least one hero can fight.
inline constexpr int kClimbing = 0;
// All heroes are beaten, so the run is over until tomorrow.
inline constexpr int kAllBeaten = 1;

struct Entered {
  // The floor, as GridPlay::state gives it.
  Value floor;
  /// Only in the first answer of a day: {floor: where the day's run begins, rewards, display}. If yesterday's last
  /// fight is still open then, this comes one request later, because the fight's result may be on its way.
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
