#pragma once

#include "qel/battle/core/BattleSimulator.h"

namespace qel {

/// One battle of a feature, from its setup to the result that the server gets. Modes derive from it to add to the
/// result.
class BattleSession {
 public:
  /// What the result has for the server: the inputs of a fight against the computer, which the server then simulates
  /// itself, or the records of a fight between players, which the server stores.
  enum class Sends { Inputs, Records };

  BattleSession(BattleSetup setup, BattleSeeds seeds, Sends sends, const BattleSimulator::Wrap& wrap = {});
  virtual ~BattleSession() = default;

  BattleSimulator& simulator() { return _simulator; }
  const BattleSimulator& simulator() const { return _simulator; }
  const BattleRecorder& records() const { return _simulator.records(); }

  /// The value of "resultData" in the request that finishes a fight: {result, reason, winners, statist, opData or
  /// records}. Null before the end of the battle.
  const Value& resultSummary();

 protected:
  virtual Value makeSummary() const;

 private:
  BattleSimulator _simulator;
  Sends _sends;
  Value _summary;
};

/// Simulates a battle from the inputs that player A has reported. Inputs of other players are left out. Null if the
/// report has no list of inputs, or an impossible one. `wrap` is the guide of a guided battle.
std::unique_ptr<BattleSimulator> verifyBattle(BattleSetup setup, BattleSeeds seeds, const Value& resultData,
                                              const BattleSimulator::Wrap& wrap = {});

}  // namespace qel
