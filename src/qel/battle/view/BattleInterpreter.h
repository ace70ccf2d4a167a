#pragma once

#include <functional>
#include <vector>

#include "qel/battle/view/BattleModel.h"

namespace qel {

namespace record {
struct ActEfft;
}

/// Reads the records of a battle frame by frame: first updates the model with each event, then passes it on to be
/// shown. The records may still grow while the battle is fought.
class BattleInterpreter {
 public:
  /// Called after the model has applied the event. `known`: the model knows such events.
  using Show = std::function<void(const Timeline& line, const RecordedEvent& event, bool known)>;

  explicit BattleInterpreter(const BattleRecorder& records) : _records(records) {}

  /// Reads all events up to that frame. Without `show` only the model is updated.
  void goTo(int frame, const Show& show = {});
  /// Adds all players to the model, also those who come later, because the screen needs them from the start.
  void addPlayers();
  const BattleModel& model() const { return _model; }
  /// Not const, because the screen keeps the player's taps in the model.
  BattleModel& model() { return _model; }

 private:
  void read(const Show& show);
  void play(const Timeline& line, const RecordedEvent& event, const Show& show);
  /// Applies what a skill did to others. The record keeps that on the line of the fighter who played the skill.
  void playOnTargets(const record::ActEfft& effects, int frame, const Show& show);

  const BattleRecorder& _records;
  BattleModel _model;
  // The index of the next event of each line.
  std::vector<std::size_t> _next;
  int _frame = -1;
};

}  // namespace qel
