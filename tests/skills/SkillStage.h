#pragma once

#include <algorithm>
#include <cmath>
#include <deque>
#include <string>

#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BattleSkillSystem.h"
#include "qel/battle/core/FormationSystem.h"
#include "qel/battle/core/SkillTask.h"
#include "qel/battle/core/skill/SkillIndex.h"

namespace qel {

/// A battle in which one skill is played. All fighters have 1000 attack, no defence, and neither critical hits nor
/// blocks, so a plain hit costs 1000 health. Tests change a fighter's data before it enters.
class SkillStage {
 public:
  explicit SkillStage(bool againstEnvironment = false, int cells = kBFCapacity6)
      : _setup(setup(againstEnvironment, cells)), battle(_setup, 1, recorder) {
    battle.startFight();
  }

  static UnitData fighter(const std::string& hero) {
    UnitData data;
    data.proto = hero;
    data.level = 40;
    data.hp = data.hpMax = 100000;
    data.values.atk = 1000;
    data.tags = {hero};
    data.gender = 1;
    return data;
  }

  /// Puts a fighter on the field. Cells 1 to 3 are the front row, and 4 to 6 the back row behind them.
  Unit& enter(int side, int cell, UnitData data = fighter("H999")) {
    data.id = (side == kBattleSideA ? "a" : "b") + std::to_string(cell);
    const UnitData& kept = _fighters.emplace_back(std::move(data));
    return *battle.formation().spawn(battle.player(side), {{cell, &kept}}, {}).front();
  }
  /// Puts the fighter who plays the skill on side A.
  Unit& enterWith(const std::string& definition, UnitData data, SkillKind kind = SkillKind::Card1, int cell = 2,
                  const Value& args = {}) {
    SkillData skill;
    skill.args = args;
    skill.id = skill.proto = definition;
    skill.kind = kind;
    data.skills.push_back(skill);
    return enter(kBattleSideA, cell, data);
  }

  /// Sets the random seed so that the next five numbers are all small (luck), or all large (no luck).
  void setLuck(bool luck = true) {
    for (int seed = 0;; ++seed) {
      Random random(seed);
      const auto fits = [&] { return luck ? random.rand() < 0.2 : random.rand() > 0.8; };
      if (fits() && fits() && fits() && fits() && fits()) return battle.random.randomseed(seed);
    }
  }

  struct Played {
    SkillReport report;
    // Milliseconds from the start until the actor is free.
    double released = -1;
    // How many random numbers were drawn.
    int draws = 0;
  };
  /// Plays a skill to its end. Passive skills react to it as in a battle, unless `answered` is false.
  Played play(Unit& actor, Unit& target, SkillKind kind = SkillKind::Card1, int place = 1, bool answered = true) {
    Played played;
    const double start = battle.time();
    bool over = false;
    Random before = battle.random;
    SkillUse use;
    use.actor = &actor;
    use.target = &target;
    use.kind = kind;
    use.actcnt = place;
    use.released = [&] { played.released = battle.time() - start; };
    SkillTask task = SkillTask::startedBySkill(actor, kind);
    const SkillUse asStarted = use;
    use.ended = [&](const SkillReport& report) {
      played.report = report, over = true;
      if (answered) task.afterExecuting(battle, asStarted, report);
    };
    if (answered) task.beforeExecuting(battle, use);
    battle.skills().start(use);
    while (!over && battle.time() < start + 60000) pass(rules::kFrame);
    while (before.getRandomseed() != battle.random.getRandomseed()) before.rand(), ++played.draws;
    return played;
  }

  /// Triggers passive skills as if `actor` had played a skill, even if it has none.
  void triggerSkills(Trigger trigger, Unit& actor, Unit& target) {
    const SkillReport report;
    TriggerData data;
    data.actor = &actor;
    data.target = &target;
    data.kind = SkillKind::Card1;
    data.report = &report;
    battle.skills().trigger(trigger, data);
  }

  void pass(double milliseconds) {
    const double end = battle.time() + milliseconds;
    while (battle.time() < end) {
      const double next = std::min(end, battle.time() + rules::kFrame);
      recorder.gotoFrame(static_cast<int>(std::lround(next / rules::kFrame)));
      battle.timers.run(next);
    }
  }

  /// All buffs that the fighter got, by the names under which the screen shows them, such as "RPUp Numb".
  std::string shown(const Unit& unit) const {
    std::string text;
    for (const RecordedEvent& event : unit.timeline->events)
      if (const auto* buff = event.as<record::AddBuff>())
        for (const std::string& display : buff->disp) text += (text.empty() ? "" : " ") + display;
    return text;
  }
  /// The health that the fighter has lost.
  static double lost(const Unit& unit) { return unit.health.maximum() - unit.health.hp; }

 private:
  static BattleSetup setup(bool againstEnvironment, int cells) {
    BattleSetup setup;
    setup.fieldCapacity = cells;
    setup.isPve = againstEnvironment;
    setup.playerA.id = "A";
    setup.playerB.id = "B";
    return setup;
  }

  BattleSetup _setup;
  std::deque<UnitData> _fighters;
  BattleRecorder recorder;

 public:
  BattleContext battle;
};

}  // namespace qel
