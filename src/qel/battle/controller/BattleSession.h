#pragma once

#include "qel/battle/core/BattleSimulator.h"

namespace qel {

/// One battle of a feature, from its setup to the result that the server gets. Modes derive from it to add to the
/// result.
class BattleSession {
 public:
  /// Against the computer the server fights the battle again from the inputs; between players it keeps the records.
  enum class Sends { Inputs, Records };

  BattleSession(BattleSetup setup, BattleSeeds seeds, Sends sends, const BattleSimulator::Wrap& wrap = {});
  virtual ~BattleSession() = default;

  BattleSimulator& simulator() { return _simulator; }
  const BattleSimulator& simulator() const { return _simulator; }
  const BattleRecorder& records() const { return _simulator.records(); }

  /// "resultData" of the finish request: {result, winners, statist, opData or records}. Null before the end; made once.
  const Value& resultSummary();

 protected:
  virtual Value makeSummary() const;

 private:
  BattleSimulator _simulator;
  Sends _sends;
  Value _summary;
};

/// Fights a battle again as player A has reported it, with no inputs but those of player A. Null if the report has
/// none. `wrap` is the guide of a guided battle.
std::unique_ptr<BattleSimulator> verifyBattle(BattleSetup setup, BattleSeeds seeds, const Value& resultData,
                                              const BattleSimulator::Wrap& wrap = {});

}  // namespace qel
