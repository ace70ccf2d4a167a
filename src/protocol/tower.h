#pragma once

#include <string>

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
inline constexpr int kAllFolded = 1;  // nobody stands any more: the climb is over until tomorrow

enum Opcode : int {
  // {} -> {floor: GridPlay::state, lift: {floor, rewards, display} on the first visit of a day}. Yesterday's climb goes
  // on for one more visit when its last fight is open: the result may still be on its way.
  kEnterInfiniteGame = 13230,
  kSyncActions = 13231,  // {actions, number} -> {res, d, display}: see GridPlay
  kTeamUp = 13232,       // {team} -> {team}
  kAutoTeamUp = 13233,   // {} -> {team}: the strongest who stand
};

}  // namespace qel::protocol::tower
