#pragma once

#include <string>

#include "protocol/Ask.h"

namespace qel {
class Team;
}

/// What client and server say to each other about the Hatbox Tower.
///
///   player.tower
///     gameInfo  {floorLevel, status: kClimbing or kAllFolded}
///     team      {waves: [{position: hero id}], sub: {}}
///     hp        {hero id: 0}: who has folded today
///     keys      found on this floor
///     best      the highest floor that was ever reached
///     paid      floors left today that paid
///     day       the game day of the climb
///
/// The floor is no part of this: entering answers it, actions answer what changed.
namespace qel::protocol::tower {

inline const std::string kTower = "player.tower";

inline constexpr int kClimbing = 0;
// Nobody stands any more: the climb is over until tomorrow.
inline constexpr int kAllFolded = 1;

struct Entered {
  // GridPlay::state
  Value floor;
  /// {floor, rewards, display} on the first visit of a day. Yesterday's climb goes on for one more visit when its last
  /// fight is open: the result may still be on its way.
  Value lift;
  FIELDS(floor, lift)
};
inline constexpr Ask<Nothing, Entered> kEnterInfiniteGame{13230};
/// {actions, number} -> {res, d, display}: see GridPlay.
inline constexpr Ask<Value, Value> kSyncActions{13231};

struct Climbers {
  Written<Team> team;
  FIELDS(team)
};
inline constexpr Ask<Climbers, Climbers> kTeamUp{13232};
/// The strongest who stand.
inline constexpr Ask<Nothing, Climbers> kAutoTeamUp{13233};

}  // namespace qel::protocol::tower
