#pragma once

#include "qel/base/Actor.h"
#include "qel/gameplay/minigame/api.h"

namespace qel {

class ClubPlaneGame;

/// The kite fight: the way in, and what the player has reached there.
class PlaneWarSystem : public Actor {
 public:
  using Actor::Actor;
  /// Null without such a game.
  ClubPlaneGame* getClubGamePlaneData() const;
  void tryEnterByClub(const OpenMiniGame& how) const { push(kPlaneWarGameView, how); }
  void tryEnterByStage(const std::string& pointId) const { push(kPlaneWarGameView, {.pointId = pointId}); }
  void tryEnterByActivity(const OpenMiniGame& how) const { push(kPlaneWarGameView, how); }
  /// The row of "MiniPlanePoint" for a point of the campaign, for a visit, or for the Fairground.
  std::string getPoint(const OpenMiniGame& how) const;
  /// The big kite came down once, and the player has the level for it.
  bool canSweep() const;
};

}  // namespace qel
