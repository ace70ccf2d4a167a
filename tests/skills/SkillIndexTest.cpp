/*
 * Checks how skills are registered, how a Schedule yields its moments, and that the indexed skills
 * play to their end. The two playing tests walk the whole SkillIndex, build a new SkillStage for
 * each run, and give the actor the figureState of the action before it plays. What counts
 * afterwards is the report, the health lost and the references on each fighter, which have to be
 * back at 0.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <set>

#include "qel/battle/core/HealthSystem.h"
#include "skills/SkillStage.h"
#include "support/NotEmpty.h"

namespace qel {
namespace {

Steps nothing(Cast&) { return {}; }

TEST(SkillIndex, TwoSkillsOfOneNameThrow) {
  SkillIndex skills;
  skills.card("SK_TEST", 100, nothing);
  // The call of card has already taken the name SK_TEST_ZERO along with SK_TEST, so a second skill
  // of that name is refused.
  EXPECT_THROW(skills.one("SK_TEST_ZERO", 100, nothing), std::logic_error);
}

TEST(Schedule, HasItsMomentsInOrder) {
  // Each moment becomes the next `after`, so the loop ends only because next returns a strictly
  // later moment or nothing.
  const auto moments = [](const Schedule& schedule, double after) {
    std::vector<double> all;
    while (const auto next = schedule.next(after)) all.push_back(after = *next);
    return all;
  };
  EXPECT_EQ(moments({.moments = {300, 100, 200}}, 150), (std::vector<double>{200, 300}));
  EXPECT_EQ(moments({.interval = 100, .ending = 250}, -1), (std::vector<double>{0, 100, 200}));
  EXPECT_EQ(moments({.interval = 100, .ending = 250}, std::nextafter(100, 0)), (std::vector<double>{100, 200}))
      << "a moment that is due right now counts";
  // The moment at the start comes even though ending is the smaller number, but 600 does not
  // follow.
  EXPECT_EQ(moments({.start = 500, .interval = 100, .ending = 100}, -1), (std::vector<double>{500}));
}

/// Every skill of every hero must end in all its forms, and free its actor and all other fighters.
TEST(SkillIndex, EverySkillPlaysToItsEnd) {
  for (const auto& [name, definition] : notEmpty(SkillIndex::instance().all())) {
    for (const SkillAction& action : definition.actions) {
      if (!action.runs) continue;
      SCOPED_TRACE(name + ":" + action.name);
      SkillStage stage(true);
      UnitData hero = SkillStage::fighter(name.substr(3, 4));
      hero.sect = "SECT2";
      hero.rarity = 15;
      hero.potentialBreaks = {1, 1, 1};
      hero.values.effectrate = 2;
      Unit& actor = stage.enterWith(name, hero, SkillKind::Unique);
      actor.figureState = action.state;
      for (const int cell : {1, 4, 5}) stage.enter(kBattleSideA, cell);
      Unit& target = stage.enter(kBattleSideB, 2);
      for (const int cell : {1, 3, 4, 5, 6}) stage.enter(kBattleSideB, cell);

      const SkillStage::Played played = stage.play(actor, target, SkillKind::Unique);
      EXPECT_TRUE(played.report.completed);
      // The time starts at -1, so this also proves that the skill has freed its actor.
      EXPECT_GT(played.released, 0);
      EXPECT_LT(played.released, 12000);
      EXPECT_TRUE(stage.battle.skills().isIdle());
      for (const auto& unit : stage.battle.allUnits()) EXPECT_EQ(unit->references, 0);
      // This skill only heals.
      EXPECT_EQ(played.report.hurts.empty(), name == "ClubBoss_H013_A4");
    }
  }
}

/// The target falls while the actor is on the way to it. The skill must hit the next enemy, and nothing may happen
/// twice.
TEST(SkillIndex, EverySkillHitsTheNextEnemyWhenItsTargetFalls) {
  const std::set<std::string> onlyHeals = {"ClubBoss_H013_A4"};
  for (const auto& [name, definition] : notEmpty(SkillIndex::instance().all())) {
    for (const SkillAction& action : definition.actions) {
      if (!action.runs || onlyHeals.contains(name)) continue;
      // A cut-in delays the steps by kCutInTime, so the third moment lies 300 ms into them.
      // Without one it repeats the second.
      const double runsFrom = action.cutIn.empty() ? 0 : kCutInTime;
      for (const double falls : {0.0, 300.0, runsFrom + 300}) {
        SCOPED_TRACE(name + ":" + action.name + " " + std::to_string(falls));
        const auto play = [&](bool fallsEarly) {
          auto stage = std::make_unique<SkillStage>(true);
          Unit& actor = stage->enterWith(name, SkillStage::fighter(name.substr(3, 4)), SkillKind::Unique);
          actor.figureState = action.state;
          // This fighter flees when he is alone.
          if (name.starts_with("SK_M007")) stage->enter(kBattleSideA, 5);
          Unit& next = stage->enter(kBattleSideB, 5);
          Unit& target = fallsEarly ? stage->enter(kBattleSideB, 2) : next;
          // The timer has to be set before play, which runs the timers until the skill is over.
          if (fallsEarly)
            stage->battle.timers.after(falls, [&] { stage->battle.health().applyInstantDeath(nullptr, target, 0); });
          const SkillStage::Played played = stage->play(actor, target, SkillKind::Unique);
          EXPECT_TRUE(played.report.completed);
          // When the target falls later, some skills hit all enemies or the one behind it.
          if (falls == 0) EXPECT_EQ(played.report.target, &next);
          EXPECT_GT(SkillStage::lost(next), 0);
          for (const auto& unit : stage->battle.allUnits()) EXPECT_EQ(unit->references, 0);
          return actor.buffs.buffs.size();
        };
        // Without a fall, the enemy on cell 5 is the target itself. An equal number of buffs on
        // the actor shows that the change of target did not add any twice.
        EXPECT_EQ(play(true), play(false));
      }
    }
  }
}

}  // namespace
}  // namespace qel
