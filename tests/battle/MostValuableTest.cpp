/*
 * Writes units, skills and hits into a recorder by hand and asks for a player's best hero; a hit
 * names the run of a skill, and that run leads to the hero.
 */
#include "qel/battle/controller/MostValuable.h"

#include <gtest/gtest.h>

#include "qel/battle/core/BattleRecorder.h"
#include "qel/battle/core/BattleRecords.h"

namespace qel {
namespace {

TEST(MostValuable, IsTheHeroWhoseSkillsDidTheMostDamage) {
  BattleRecorder records;
  const auto enter = [&](const char* id, const char* hero, const char* owner, RunId run) {
    record::SpawnUnit unit;
    unit.proto = hero;
    unit.owner = owner;
    records.record(id, unit);
    records.record(id, record::BeginSkill{.act = run});
  };
  enter("a1", "H002", "1_1", 1);
  enter("a2", "H014", "1_1", 2);
  enter("b1", "H026", "B", 3);
  EXPECT_EQ(mostValuableHero(records, "1_1"), "") << "no skill has done damage yet";
  // Run 2 adds up to 20 + 20 + 1 = 41 against 30 for run 1. The 900 come from b1's own run 3 and
  // must not count for 1_1.
  for (const auto& [who, run, health] :
       {std::tuple{"b1", 1, 30.0}, {"b1", 2, 20.0}, {"a1", 3, 900.0}, {"b1", 2, 20.0}, {"b1", 2, 1.0}})
    records.record(who, record::Hurt{.raw = 1000, .eft = health, .act = static_cast<RunId>(run)});
  EXPECT_EQ(mostValuableHero(records, "1_1"), "H014");
  // Run 1 now has 30 + 15 = 45 and passes 41.
  records.record("b1", record::Hurt{.eft = 15, .act = 1});
  EXPECT_EQ(mostValuableHero(records, "1_1"), "H002") << "the damage counts, not the number of hits";
}

}  // namespace
}  // namespace qel
