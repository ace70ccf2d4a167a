#include "qel/battle/view/BattleInterpreter.h"

#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/ScriptRecords.h"

namespace qel {

void BattleInterpreter::play(const Timeline& line, const RecordedEvent& event, const Show& show) {
  const bool known = _model.apply(line, event);
  if (show) show(line, event, known);
}

void BattleInterpreter::playOnTargets(const record::ActEfft& effects, int frame, const Show& show) {
  for (const Value& effect : effects.evts) {
    const Timeline* target = _records.find(effect.at(0).view());
    if (!target) continue;
    Value data = effect.at(2);
    if (effect.at(1).view() == record::Hurt::kName && data.isMap()) data.set("act", effects.act);
    play(*target, RecordedEvent(frame, effect.at(1).text(), data), show);
  }
}

void BattleInterpreter::addPlayers() {
  for (const Timeline& line : _records.timelines())
    for (const RecordedEvent& event : line.events)
      if (event.as<record::NewPlayer>()) _model.apply(line, event);
  for (BattlePlayerModel& player : _model.players) player.setEnergy(0, 0, 0);
}

void BattleInterpreter::goTo(int frame, const Show& show) {
  // Reads the last frame again, because players may have acted in it since.
  for (read(show); _frame < frame; _model.time = _frame * rules::kFrame) {
    ++_frame;
    read(show);
  }
}

void BattleInterpreter::read(const Show& show) {
  // By index, because `show` may change the battle, which may add lines.
  for (std::size_t i = 0; i < _records.timelines().size(); ++i) {
    if (_next.size() <= i) _next.resize(i + 1);
    const Timeline& line = _records.timelines()[i];
    while (_next[i] < line.events.size() && line.events[_next[i]].frame() <= _frame) {
      // Copied, and counted as read, before it is shown: `show` may leave the battle, and then all the rest is read at
      // once.
      const RecordedEvent event = line.events[_next[i]++];
      if (const auto* effects = event.as<record::ActEfft>())
        playOnTargets(*effects, event.frame(), show);
      else
        play(line, event, show);
    }
  }
}

}  // namespace qel
