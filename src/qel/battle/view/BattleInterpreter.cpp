#include "qel/battle/view/BattleInterpreter.h"

#include "qel/battle/core/BattleRules.h"

namespace qel {

void BattleInterpreter::goTo(int frame, const Show& show) {
  while (_frame < frame) {
    ++_frame;
    // Lines may open while this runs: whoever is called may take part in the battle.
    for (std::size_t i = 0; i < _records.timelines().size(); ++i) {
      if (_next.size() <= i) _next.resize(i + 1);
      const Timeline& line = _records.timelines()[i];
      for (; _next[i] < line.events.size() && line.events[_next[i]].frame() <= _frame; ++_next[i]) {
        const RecordedEvent event = line.events[_next[i]];
        const bool known = _model.apply(line, event);
        if (show) show(line, event, known);
      }
    }
    _model.time = _frame * rules::kFrame;
  }
}

}  // namespace qel
