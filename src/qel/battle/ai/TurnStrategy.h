#pragma once

#include "qel/battle/ai/GenericStrategy.h"

namespace qel {

/// Plays turn-based battles by its first rule, and ends the preparation of its turn when it has nothing to play.
class TurnStrategy : public GenericStrategy {
 public:
  using GenericStrategy::GenericStrategy;

 protected:
  const AIRule* ruleInForce() const override { return _setup.rules.empty() ? nullptr : &_setup.rules.front(); }
  void nothingPlayable() override { _send({_player.id(), BattleOp::kFinishTurn}); }
};

}  // namespace qel
