#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <initializer_list>
#include <vector>

#include "qel/battle/core/BuffSystem.h"
#include "skills/SkillStage.h"

namespace qel {

/// Prepares the stage before the skill is played.
using Given = std::function<void(SkillStage& stage, Unit& actor, Unit& target)>;

/// One use of a skill, and its expected result. A plain hit costs the target 1000 health and draws two random numbers
/// (see SkillStage).
struct Case {
  const char* what;
  std::string skill;
  // Arguments of the skill, as in the table "Skill".
  Value args = {};
  // Changes the fighter who plays the skill.
  std::function<void(UnitData& hero)> hero = {};
  Given given = {};
  double damage = 1000;
  // The names under which the screen shows the buffs of the actor and of the target, as SkillStage::shown returns them.
  std::string onActor = {}, onTarget = {};
  // The rage that the actor gains.
  double rage = 0;
  // How many random numbers are drawn.
  int draws = 2;
  std::function<void(SkillStage& stage, Unit& actor, Unit& target)> then = {};
  bool againstEnvironment = false;
};

/// Plays the skill of each case against an enemy on the same lane, and compares the results.
inline void check(const std::vector<Case>& cases) {
  for (const Case& one : cases) {
    SCOPED_TRACE(one.skill + ", " + one.what);
    SkillStage stage(one.againstEnvironment);
    // The hero's id and the card's number are in the skill's name, as in SK_H002_A1 and ClubBoss_H002_A3.
    const std::size_t number = one.skill.find("_H") + 1;
    UnitData hero = SkillStage::fighter(one.skill.substr(number, 4));
    if (one.hero) one.hero(hero);
    const char slot = one.skill[number + 6];
    const SkillKind kind = slot == '4' ? SkillKind::Unique : cardKind(slot - '0');
    Unit& actor = stage.enterWith(one.skill, hero, kind, 2, one.args);
    Unit& target = stage.enter(kBattleSideB, 2);
    stage.setLuck();
    if (one.given) one.given(stage, actor, target);
    const double rage = actor.rage.points(), lost = SkillStage::lost(target);
    const SkillStage::Played played = stage.play(actor, target, kind);
    EXPECT_NEAR(SkillStage::lost(target) - lost, one.damage, 0.5);
    EXPECT_EQ(stage.shown(actor), one.onActor);
    EXPECT_EQ(stage.shown(target), one.onTarget);
    EXPECT_EQ(actor.rage.points() - rage, one.rage);
    EXPECT_EQ(played.draws, one.draws);
    if (one.then) one.then(stage, actor, target);
  }
}

// Functions for the members `hero` and `given` of a Case.
inline void withPotentialBreaks(UnitData& hero) { hero.potentialBreaks = {1, 1, 1}; }
inline void unlucky(SkillStage& stage, Unit&, Unit&) { stage.setLuck(false); }
inline void critical(UnitData& hero) { hero.values.critrate = 100; }
/// Puts a buff with this tag on a fighter.
inline void putBuff(SkillStage& stage, Unit& unit, const char* tag) {
  BuffConfig config;
  config.tags = {tag};
  BuffEffects effects;
  effects.push_back(effect::statusEffect());
  stage.battle.buffs().apply(unit, config, std::move(effects), nullptr);
}
/// The enemy on cell 1, beside the target.
inline Unit& neighbour(SkillStage& stage) { return *stage.battle.findUnit("b1"); }
inline Given withEnemiesOn(std::initializer_list<int> cells) {
  return [cells = std::vector<int>(cells)](SkillStage& stage, Unit&, Unit&) {
    for (const int cell : cells) stage.enter(kBattleSideB, cell);
  };
}
inline double lostBy(const SkillStage& stage, const char* unit) {
  return SkillStage::lost(*stage.battle.findUnit(unit));
}
inline void withNeighbour(SkillStage& stage, Unit&, Unit&) { stage.enter(kBattleSideB, 1); }

}  // namespace qel
