#pragma once

#include "qel/base/Actor.h"
#include "qel/gameplay/minigame/api.h"

namespace qel {

class ClubJumpGame;

/// Another play was asked for from the card; the card has gone.
inline constexpr Event<> EVT_JUMP_PLAYAGAIN{"EVT_JUMP_PLAYAGAIN"};
inline constexpr Event<> EVT_JUMP_RESULTCLOSE{"EVT_JUMP_RESULTCLOSE"};
/// The card asks the screen to bring the player straight to a roof, and is closed by it.
inline constexpr Event<> EVT_CLUB_MINIGAME_ASKMAINVIEWSWEEPSTAGE_CONFIRM{
    "EVT_CLUB_MINIGAME_ASKMAINVIEWSWEEPSTAGE_CONFIRM"};
inline constexpr Event<> EVT_CLUB_MINIGAME_ASKMAINVIEWSWEEPHIGHEST_CONFIRM{
    "EVT_CLUB_MINIGAME_ASKMAINVIEWSWEEPHIGHEST_CONFIRM"};
inline constexpr Event<> EVT_CLUB_MINIGAME_CLOSERESULT_CONFIRM{"EVT_CLUB_MINIGAME_CLOSERESULT_CONFIRM"};

/// Hop: the way in, and what the player has reached there.
class JumpSystem : public Actor {
 public:
  using Actor::Actor;

  ClubMiniGameList& getClubMiniGameList() const { return get<MiniGameSystem>().getClubMiniGameList(); }
  /// Null without such a game.
  ClubJumpGame* getClubGameJumpData() const;
  void tryEnterByClub(const OpenMiniGame& how) const { push(kJumpView, how); }
  /// None of today's plays was used. Not on the day on which the player has left a club.
  bool hasRedPoint() const;
  /// Calls back on success alone.
  void requestClubGameRankData(int first, int last, MiniGameSystem::CallFunc callFunc = {}) const;
};

}  // namespace qel
