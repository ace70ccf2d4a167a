#include "qel/battle/controller/BattleSession.h"

#include <algorithm>
#include <array>

namespace qel {

namespace {

// More inputs, or longer names in them, than any real battle has.
constexpr std::size_t kMostInputs = 2000, kLongestName = 64;

/// Whether the inputs can come from a real battle. Some reports are stored, so they mustn't be larger than that.
bool isPlausible(const std::vector<RecordedInput>& inputs) {
  return inputs.size() <= kMostInputs && std::ranges::all_of(inputs, [](const RecordedInput& one) {
           const BattleInput& input = one.input;
           return std::ranges::all_of(std::array{&input.op, &input.actor, &input.id, &input.grade},
                                      [](const std::string* name) { return name->size() <= kLongestName; });
         });
}

}  // namespace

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
  // Inputs of the opponent are left out: by reporting that the opponent has left the battle, player A would win.
  std::erase_if(inputs, [&](const RecordedInput& one) { return one.input.player != setup.playerA.id; });
  if (!isPlausible(inputs)) return nullptr;
  for (RecordedInput& one : inputs) one.input.detail = {};
  return replayBattle(std::move(setup), seeds, inputs, wrap);
}

}  // namespace qel
