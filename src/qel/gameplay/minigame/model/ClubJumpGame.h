#pragma once

#include "qel/gameplay/minigame/model/BasicClubGame.h"
#include "qel/gameplay/minigame/model/hop/MiniJumpPoint.h"

namespace qel {

/// The game Hop, and how far the server may play it for the player ("sweep").
class ClubJumpGame : public BasicClubGame {
 public:
  ClubJumpGame(World& world, std::string id);

  const MiniJumpPoint& getPoint() const { return _point; }
  int getSweepFloor() const { return _point.sweepFloor; }
  int getSweepMaxDiamond() const { return _point.sweepMaxDiamond; }
  bool canSweep() const { return getHistoryHighStage() >= _point.getSweepFloor(); }
  /// Whether the server may play up to the highest roof that the player ever reached.
  bool canSweepBest() const { return getHistoryHighStage() >= _point.getSweepMaxFloor(); }

 private:
  MiniJumpPoint _point;
};

}  // namespace qel
