#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "qel/battle/core/BattleRecorder.h"
#include "qel/battle/core/ScriptRecords.h"

namespace qel {

/// Writes a scripted battle as a record, which the battle scene plays like any other:
///
///   GuideBattleBuilder battle;
///   battle.at(0).startBattle().addPlayer(player, 4000);
///   battle.at(115).spawnUnit(hero, {{.id = "card"}});
///   battle.at(224).popBubble("f_1", "Text_1", 1000);
///
/// Events can be added in any order: each belongs to the frame that was named last.
class GuideBattleBuilder {
 public:
  GuideBattleBuilder& at(int frame) { return _frame = frame, *this; }
  /// Delays all events from the frame `frame` on by `frames` frames, so that players have time to read.
  GuideBattleBuilder& pauseBefore(int frame, int frames) { return _pauses.emplace_back(frame, frames), *this; }
  template <class E>
  GuideBattleBuilder& addObjectEvent(const std::string& line, E event) {
    _events.emplace_back(_frame, [line, event = std::move(event)](BattleRecorder& to) { to.record(line, event); });
    return *this;
  }
  /// Adds an event to the guide line by the event's name.
  GuideBattleBuilder& guide(const std::string& event, const Value& data = Value::map());

  GuideBattleBuilder& startBattle();
  /// Adds a player with that energy. It stays the same until another event changes it.
  GuideBattleBuilder& addPlayer(const record::NewPlayer& player, double energy);
  /// Adds a fighter and its cards.
  GuideBattleBuilder& spawnUnit(const record::UnitInfo& unit, std::vector<record::SkillCardInfo> cards = {});
  GuideBattleBuilder& refreshSkillCard(const std::string& unit, std::vector<record::SkillCardInfo> cards);
  GuideBattleBuilder& popBubble(const std::string& unit, const std::string& text, double duration, bool bursts = false);

  /// A skill that a fighter uses in a scripted battle. Each hit strikes all targets and costs them health.
  struct Attack {
    std::string actor, skill, animation;
    std::vector<std::string> targets;
    // The frame in which the skill starts.
    int start = 0;
    // The frames in which the targets are hit.
    std::vector<int> hits;
    // The frame in which the skill ends; 0 if it never does.
    int end = 0;
    // The health that each hit costs each target.
    double damage = 0;
    // The attack begins with the cut-in of a unique skill.
    bool cutIn = false;
    // The id of the card that the player uses for the attack; it disappears. Empty for none.
    std::string card = {};
  };
  GuideBattleBuilder& unitAttack(const Attack& attack);

  BattleRecorder build() const;

 private:
  int _frame = 0;
  RunId _lastRunId = 0;
  std::vector<std::pair<int, std::function<void(BattleRecorder&)>>> _events;
  std::vector<std::pair<int, int>> _pauses;
  std::map<std::string, BattlePosition> _places;
  // The health that each fighter has left after all attacks so far.
  std::map<std::string, double> _health;
};

}  // namespace qel
