#include "qel/battle/controller/BattleSession.h"

namespace qel {

BattleSession::BattleSession(BattleSetup setup, BattleSeeds seeds, Sends sends, const BattleSimulator::Wrap& wrap)
    : _simulator(std::move(setup), seeds, wrap), _sends(sends) {}

const Value& BattleSession::resultSummary() {
  if (_summary.isNull() && _simulator.result()) _summary = makeSummary();
  return _summary;
}

Value BattleSession::makeSummary() const {
  Value summary = Value::map({{"result", _simulator.result()->result},
                              {"reason", _simulator.result()->reason},
                              {"winners", writeFields(_simulator.winners())},
                              {"statist", writeFields(_simulator.summary(true))}});
  if (_sends == Sends::Inputs) {
    summary.set("opData", writeFields(_simulator.inputHistory()));
  } else {
    summary.set("records", _simulator.records().dumpRecords());
  }
  return summary;
}

std::unique_ptr<BattleSimulator> verifyBattle(BattleSetup setup, BattleSeeds seeds, const Value& resultData,
                                              const BattleSimulator::Wrap& wrap) {
  if (!resultData["opData"].isList()) return nullptr;
  auto inputs = readFields<std::vector<RecordedInput>>(resultData["opData"]);
  // Whoever reports speaks for nobody else: an opponent that "left" would be an easy win.
  std::erase_if(inputs, [&](const RecordedInput& one) { return one.input.player != setup.playerA.id; });
  return replayBattle(std::move(setup), seeds, inputs, wrap);
}

}  // namespace qel
