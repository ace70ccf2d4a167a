#pragma once

#include "qel/base/Actor.h"
#include "qel/gameplay/minigame/api.h"

namespace qel {

class ClubJumpGame;

/// The player has asked for another play on the result card of Hop.
inline constexpr Event<> EVT_JUMP_PLAYAGAIN{"EVT_JUMP_PLAYAGAIN"};
/// The result card of Hop was closed.
inline constexpr Event<> EVT_JUMP_RESULTCLOSE{"EVT_JUMP_RESULTCLOSE"};
/// The result card of Hop asks the game's screen to let the server play up to a fixed roof.
inline constexpr Event<> EVT_CLUB_MINIGAME_ASKMAINVIEWSWEEPSTAGE_CONFIRM{
    "EVT_CLUB_MINIGAME_ASKMAINVIEWSWEEPSTAGE_CONFIRM"};
/// The result card of Hop asks the game's screen to let the server play up to the player's best roof.
inline constexpr Event<> EVT_CLUB_MINIGAME_ASKMAINVIEWSWEEPHIGHEST_CONFIRM{
    "EVT_CLUB_MINIGAME_ASKMAINVIEWSWEEPHIGHEST_CONFIRM"};
/// The game's screen closes the result card of Hop.
inline constexpr Event<> EVT_CLUB_MINIGAME_CLOSERESULT_CONFIRM{"EVT_CLUB_MINIGAME_CLOSERESULT_CONFIRM"};

/// Opens the game Hop, and gives the player's data of that game.
class JumpSystem : public Actor {
 public:
  using Actor::Actor;

  ClubMiniGameList& getClubMiniGameList() const { return get<MiniGameSystem>().getClubMiniGameList(); }
  /// Null when the tables have no such game.
  ClubJumpGame* getClubGameJumpData() const;
  void tryEnterByClub(const OpenMiniGame& how) const { push(kJumpView, how); }
  /// None of today's plays is used. Always false on the day on which the player has left a club.
  bool hasRedPoint() const;
  /// Loads some places of the ranking of Hop. Only success calls `callFunc`.
  void requestClubGameRankData(int first, int last, MiniGameSystem::CallFunc callFunc = {}) const;
};

}  // namespace qel
