#pragma once

#include "qel/base/Actor.h"
#include "qel/gameplay/minigame/api.h"

namespace qel {

class ClubPlaneGame;

/// Opens the kite fight, and gives the player's data of it.
class PlaneWarSystem : public Actor {
 public:
  using Actor::Actor;
  /// Null when the tables have no such game.
  ClubPlaneGame* getClubGamePlaneData() const;
  void tryEnterByClub(const OpenMiniGame& how) const { push(kPlaneWarGameView, how); }
  void tryEnterByStage(const std::string& pointId) const { push(kPlaneWarGameView, {.pointId = pointId}); }
  void tryEnterByActivity(const OpenMiniGame& how) const { push(kPlaneWarGameView, how); }
  /// The row of "MiniPlanePoint" for a point of the campaign, for a visit, or for the Fairground.
  std::string getPoint(const OpenMiniGame& how) const;
  /// Whether the server may play a kite fight for the player: he has beaten the boss once and has the level for it.
  bool canSweep() const;
};

}  // namespace qel
