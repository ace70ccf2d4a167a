#pragma once

#include "qel/battle/controller/DualPlayerLogic.h"

namespace qel {

/// The battle in real time: energy grows all the time, and the player who taps first begins a combo.
class PreemptiveLogic : public DualPlayerLogic {
 public:
  using DualPlayerLogic::DualPlayerLogic;
  Outcome canOpen(const BattlePlayer& player) const override;
  double opensAt(const BattlePlayer& player) const override;

 protected:
  void beginFight() override { enterPhase(Phase::Open); }
  void beginNextPhase() override { enterPhase(Phase::Open); }
  void update(int frames) override;
};

}  // namespace qel
