#pragma once

#include "qel/gameplay/minigame/model/BasicClubGame.h"
#include "qel/gameplay/minigame/model/hop/MiniJumpPoint.h"

namespace qel {

/// Hop, and how far the player may be brought at once.
class ClubJumpGame : public BasicClubGame {
 public:
  ClubJumpGame(World& world, std::string id);

  const MiniJumpPoint& getPoint() const { return _point; }
  int getSweepFloor() const { return _point.sweepFloor; }
  int getSweepMaxDiamond() const { return _point.sweepMaxDiamond; }
  bool canSweep() const { return getHistoryHighStage() >= _point.getSweepFloor(); }
  /// To the best roof of all plays.
  bool canSweepBest() const { return getHistoryHighStage() >= _point.getSweepMaxFloor(); }

 private:
  MiniJumpPoint _point;
};

}  // namespace qel
