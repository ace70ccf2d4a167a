#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "qel/battle/core/BattleRecorder.h"
#include "qel/battle/core/ScriptRecords.h"

namespace qel {

/// Writes a battle that nobody fights, as a record that the scene plays like any other:
///
///   GuideBattleBuilder battle;
///   battle.at(0).startBattle().addPlayer(player, 4000);
///   battle.at(115).spawnUnit(hero, {{.id = "card"}});
///   battle.at(224).popBubble("f_1", "Text_1", 1000);
///
/// Beats may be told in any order: each stands in the frame that was named last.
class GuideBattleBuilder {
 public:
  GuideBattleBuilder& at(int frame) { return _frame = frame, *this; }
  /// All that happens from that frame on comes so many frames later: what is said before it can be read.
  GuideBattleBuilder& pauseBefore(int frame, int frames) { return _pauses.emplace_back(frame, frames), *this; }
  template <class E>
  GuideBattleBuilder& addObjectEvent(const std::string& line, E event) {
    _beats.emplace_back(_frame, [line, event = std::move(event)](BattleRecorder& to) { to.record(line, event); });
    return *this;
  }
  /// On the guide line, by its name.
  GuideBattleBuilder& guide(const std::string& event, const Value& data = Value::map());

  GuideBattleBuilder& startBattle();
  /// With so much light, which stays as it is until somebody tells.
  GuideBattleBuilder& addPlayer(const record::NewPlayer& player, double energy);
  /// Its cards come with it.
  GuideBattleBuilder& spawnUnit(const record::UnitInfo& unit, std::vector<record::SkillCardInfo> cards = {});
  GuideBattleBuilder& refreshSkillCard(const std::string& unit, std::vector<record::SkillCardInfo> cards);
  GuideBattleBuilder& popBubble(const std::string& unit, const std::string& text, double duration, bool bursts = false);

  /// One skill from its first step to its last. All targets are hit each time, and lose health by it.
  struct Attack {
    std::string actor, skill, animation;
    std::vector<std::string> targets;
    int start = 0;
    // Frames
    std::vector<int> hits;
    // 0: it never does.
    int end = 0;
    // Of each hit
    double damage = 0;
    // It begins with the portrait of a unique skill.
    bool entrance = false;
    // That it is played from, and that goes.
    std::string card = {};
  };
  GuideBattleBuilder& unitAttack(const Attack& attack);

  BattleRecorder build() const;

 private:
  int _frame = 0;
  WorkId _works = 0;
  std::vector<std::pair<int, std::function<void(BattleRecorder&)>>> _beats;
  std::vector<std::pair<int, int>> _pauses;
  std::map<std::string, BattlePosition> _places;
  // At the end of what was told so far.
  std::map<std::string, double> _health;
};

}  // namespace qel
