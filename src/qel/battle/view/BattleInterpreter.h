#pragma once

#include <functional>
#include <vector>

#include "qel/battle/view/BattleModel.h"

namespace qel {

namespace record {
struct ActEfft;
}

/// Reads the records of a battle, frame by frame: keeps the model in step, then tells the scene. Lines and events may
/// still grow while the battle is fought.
class BattleInterpreter {
 public:
  /// Called after the model has taken the event in.
  using Show = std::function<void(const Timeline& line, const RecordedEvent& event, bool known)>;

  explicit BattleInterpreter(const BattleRecorder& records) : _records(records) {}

  /// All that happened up to that frame. Without `show` only the model goes on.
  void goTo(int frame, const Show& show = {});
  /// Who plays, also where the record lets them come later: a screen is built around them.
  void meetPlayers();
  const BattleModel& model() const { return _model; }
  /// What the player taps stands there, too, and comes from the screen.
  BattleModel& model() { return _model; }

 private:
  void read(const Show& show);
  void play(const Timeline& line, const RecordedEvent& event, const Show& show);
  /// What a skill did to others, told on the line of whoever did it.
  void spread(const record::ActEfft& effects, int frame, const Show& show);

  const BattleRecorder& _records;
  BattleModel _model;
  // Event of each line.
  std::vector<std::size_t> _next;
  int _frame = -1;
};

}  // namespace qel
