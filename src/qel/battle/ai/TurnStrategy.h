#pragma once

#include "qel/battle/ai/GenericStrategy.h"

namespace qel {

/// Plays the preparation of its turns by its first rule, and ends it when nothing is left to do.
class TurnStrategy : public GenericStrategy {
 public:
  using GenericStrategy::GenericStrategy;

 protected:
  const AIRule* ruleInForce() const override { return _setup.rules.empty() ? nullptr : &_setup.rules.front(); }
  void nothingPlayable() override { _send({_player.id(), BattleOp::kFinishTurn}); }
};

}  // namespace qel
