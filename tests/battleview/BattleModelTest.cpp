/*
 * Checks that a model built from nothing but recorded events shows the same battle as the
 * simulation. The first tests run a BattleSimulator, let a BattleInterpreter replay its records up
 * to a frame and compare the outcome with the units or with a second replay. The RoleModel tests
 * need no battle: they feed single events to a BattleModel and check the rules for signs, shields,
 * extra lives and statuses one at a time.
 */
#include "qel/battle/view/BattleModel.h"

#include <gtest/gtest.h>

#include <set>

#include "battle/Teams.h"
#include "common/Json.h"
#include "common/Number.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/view/BattleInterpreter.h"
#include "qel/battle/view/BuffLook.h"

namespace qel {
namespace {

// Entries with the same id count once, so the size can be compared with the number of buffs that a
// unit holds.
std::set<std::string> idsOf(const BattleRoleModel& role) {
  std::set<std::string> ids;
  for (const BattleRoleModel::Buff& buff : role.buffs()) ids.insert(buff.id);
  return ids;
}

/// All that the screen shows of the fighters.
std::string describe(const BattleModel& model) {
  // One line for each fighter, with an x for a fallen one, so a failed comparison shows who
  // differs. The time left is rounded, as tiny differences between two replays don't matter.
  std::string all;
  for (const BattleRoleModel& role : model.roles()) {
    all += role.id + (role.standing() ? " " : "x ") + numberText(role.hp) + "/" + numberText(role.hpMax) + " " +
           numberText(role.rp) + " " + numberText(role.shield);
    for (const BuffSign& sign : buffSigns(role, model.time))
      all += std::string(" ") + sign.look.icon + numberText(sign.count) + ":" + numberText(std::round(sign.left));
    for (const BattleRoleModel::Card& card : role.cards()) all += " " + card.id + "@" + std::to_string(card.place);
    all += "\n";
  }
  return all;
}

TEST(BattleModel, AgreesWithTheSimulation) {
  for (const int seed : {1, 2, 3}) {
    BattleSimulator battle(battleOfHeroes(), {seed, seed});
    BattleInterpreter interpreter(battle.records());
    while (!battle.result()) {
      battle.step();
      interpreter.goTo(battle.frame());
      // Replays every frame but compares only each 50th and the last one, in which the result is
      // there.
      if (battle.frame() % 50 != 0 && !battle.result()) continue;
      const BattleModel& model = interpreter.model();
      for (const BattlePlayer* player : battle.battle().players()) {
        // The model works out energy for a point in time, so it may be off a little, while health,
        // rage and shield come from events and must match exactly.
        EXPECT_NEAR(model.player(player->id())->energy(model.time), player->energy(), 60) << player->id();
        for (const Unit* unit : player->fighters()) {
          const BattleRoleModel* role = model.role(unit->id());
          ASSERT_TRUE(role) << unit->id();
          EXPECT_DOUBLE_EQ(role->hp, unit->health.hp) << unit->id() << " in frame " << battle.frame();
          EXPECT_DOUBLE_EQ(role->rp, unit->rage.points()) << unit->id() << " in frame " << battle.frame();
          EXPECT_DOUBLE_EQ(role->shield, unit->health.shield()) << unit->id();
          EXPECT_EQ(role->extraLives, unit->health.extraLives()) << unit->id() << " in frame " << battle.frame();
          EXPECT_EQ(role->has(Status::Dazed), unit->hasStatus(Status::Dazed)) << unit->id();
          EXPECT_EQ(idsOf(*role).size(), unit->buffs.buffs.size()) << unit->id();
        }
      }
      // After the first difference later frames would mostly repeat it.
      if (HasFailure()) return;
    }
  }
}

TEST(BattleModel, ASurvivedInstantDeathLeavesOnePointOfHealth) {
  BattleSimulator battle(battleOfHeroes(), {1, 1});
  for (int frame = 0; frame < 60; ++frame) battle.step();
  Unit& lucky = *battle.battle().findUnit("b1");
  // With an extra life at hand, instant death must leave the fighter standing. The nullptr means
  // that no fighter dealt it.
  lucky.health.lives = {{1, 1}};
  battle.battle().health().applyInstantDeath(nullptr, lucky);
  BattleInterpreter interpreter(battle.records());
  // One frame further, because the death was dealt after the last step.
  interpreter.goTo(battle.frame() + 1);
  EXPECT_EQ(interpreter.model().role("b1")->hp, 1);
  EXPECT_TRUE(interpreter.model().role("b1")->standing());
}

TEST(BattleModel, ARecordFromAFileLeadsToTheSameState) {
  BattleSimulator battle(battleOfHeroes(), {5, 6});
  battle.run();
  BattleInterpreter played(battle.records());
  // This replay visits each frame, while the one below jumps to the end at once. Both must arrive
  // at the same state.
  for (int frame = 1; frame <= battle.frame(); ++frame) played.goTo(frame);

  BattleRecorder restored;
  // The records pass through JSON text, so whatever the text couldn't hold would show up in the
  // comparison.
  ASSERT_TRUE(restored.restoreRecords(parseJson(writeJson(battle.records().dumpRecords())).value));
  BattleInterpreter skipped(restored);
  skipped.goTo(restored.totalFrames() + 1);
  EXPECT_EQ(describe(skipped.model()), describe(played.model()));
  EXPECT_EQ(skipped.model().end.result, battle.result()->result);
}

/// Gives a fighter's model single events, in the form in which files store them.
class RoleModel : public testing::Test {
 protected:
  RoleModel() {
    line.id = "a1";
    line.type = "BattleFighter";
    // Each test starts with a1 at 800 of 1000 health. role() relies on this event, as it
    // dereferences what the model finds under "a1".
    tell(0, "SpawnUnit", R"({"id": "a1", "hp": 800, "hpMax": 1000, "rpMax": 1000, "hasUniqueSkill": true})");
  }
  void tell(int frame, const char* event, const char* data = "{}") {
    model.apply(line, RecordedEvent(frame, event, parseJson(data).value));
  }
  const BattleRoleModel& role() { return *model.role("a1"); }

  BattleModel model;
  Timeline line;
};

TEST_F(RoleModel, BuffsOfAGroupShareTheLongestTime) {
  tell(0, "AddBuff", R"({"id": "b1", "disp": ["Burn"], "dur": 5000, "group": "BURNING"})");
  tell(30, "AddBuff", R"({"id": "b2", "disp": ["Burn"], "dur": 7000, "group": "BURNING"})");
  tell(30, "AddBuff", R"({"id": "b3", "disp": ["AtkUp"]})");
  // Frame 30 is at 1000 ms. There b1 has 5000 - 1000 = 4000 ms left and b2 its full 7000, and the
  // shared sign shows the longer time.
  const std::vector<BuffSign> signs = buffSigns(role(), 1000);
  ASSERT_EQ(signs.size(), 2u);
  EXPECT_EQ(signs[0].look.icon, "Buff_Burn");
  EXPECT_EQ(signs[0].count, 2);
  EXPECT_EQ(signs[0].left, 7000);
  EXPECT_EQ(signs[1].left, 0) << "until something happens";

  tell(45, "ClrBuff", R"({"id": "b2"})");
  // Frame 45 is at 1500 ms. The group still ends at 8000, which leaves 6500, though b1 alone would
  // have only 3500.
  EXPECT_EQ(buffSigns(role(), 1500)[0].left, 6500) << "the group keeps the time of one that was taken away";

  tell(45, "AddBuff", R"({"id": "b4", "disp": ["Shield"], "dur": 999999, "eft": [{"name": "Shield", "val": 9}]})");
  EXPECT_EQ(buffSigns(role(), 1500)[0].left, 0) << "a shield for good";

  // A left of 0 means that no countdown is shown. That holds for b3 without a duration, for b4
  // with 999999 and for this one despite its 40000.
  tell(45, "AddBuff", R"({"id": "b5", "disp": ["Silence"], "dur": 40000, "group": "SILENCE"})");
  EXPECT_EQ(buffSigns(role(), 1500)[1].display, "Silence");
  EXPECT_EQ(buffSigns(role(), 1500)[1].left, 0) << "until a turn ends";
}

TEST_F(RoleModel, AUsedUpShieldOrExtraLifeHasNoSign) {
  tell(0, "AddBuff", R"({"id": "b1", "disp": ["Shield"], "eft": [{"name": "Shield", "val": 300}]})");
  tell(0, "AddBuff", R"({"id": "b2", "disp": ["NeverDie"], "eft": [{"name": "NeverDie", "val": 1}]})");
  tell(1, "Hurt", R"({"raw": 500, "eft": 300, "val": 600, "shield": 200})");
  EXPECT_EQ(buffSigns(role(), 0).size(), 2u);
  // The first hit is covered, 300 + 200 = 500, and leaves 100 points of shield. This one takes
  // those, and 900 is more than 599 + 100, so the extra life is spent on keeping 1 point of
  // health.
  tell(2, "Hurt", R"({"raw": 900, "eft": 599, "val": 1, "shield": 100})");
  EXPECT_TRUE(buffSigns(role(), 0).empty());
}

TEST_F(RoleModel, AFallenFighterCountsWithTheFullHealthOfItsOwn) {
  Timeline other = line;
  other.id = "a2";
  model.apply(other, RecordedEvent(0, "SpawnUnit", parseJson(R"({"id": "a2", "hp": 1000, "hpMax": 1000})").value));
  tell(1, "MaxHpChanged", R"({"hp": 1, "hpMax": 1})");
  tell(2, "Hurt", R"({"raw": 9, "eft": 1, "val": 0, "deadly": true})");
  // a1 counts as 0 of its first 1000 and not of the lowered maximum of 1, so the team has 1000 of
  // 2000. With the lowered maximum it would be nearly 1.
  EXPECT_EQ(model.teamHealth({}), 0.5);
}

TEST_F(RoleModel, OneExtraLifeIsEnoughForAllHitsOfASkill) {
  tell(0, "AddBuff", R"({"id": "b1", "disp": ["NeverDie"], "eft": [{"name": "NeverDie", "val": 3}]})");
  for (const char* hit : {R"({"raw": 9, "act": 7})", R"({"raw": 9, "act": 8})", R"({"raw": 9, "act": 7})"})
    tell(1, "Hurt", hit);
  // Act 7 and act 8 take one life each, and the second hit of act 7 is free: 3 - 2 = 1.
  EXPECT_EQ(role().extraLives, 1);
  // Act 7 has had its life already, but damage of the kind BURNING isn't covered by that and takes
  // the last one.
  tell(2, "Hurt", R"({"raw": 900, "eft": 0, "val": 1, "kind": "BURNING", "act": 7})");
  EXPECT_EQ(role().extraLives, 0);
}

TEST_F(RoleModel, ASignCountsTheExtraLivesThatAreLeft) {
  tell(0, "AddBuff", R"({"id": "b1", "disp": ["NeverDie"], "eft": [{"name": "NeverDie", "val": 1}]})");
  tell(0, "AddBuff", R"({"id": "b2", "disp": ["NeverDie"], "eft": [{"name": "NeverDie", "val": 3}]})");
  // Lives of 1 and 3 give 3, neither their sum nor the number of buffs.
  EXPECT_EQ(buffSigns(role(), 0)[0].count, 3);
  tell(1, "Hurt", R"({"raw": 9, "act": 7})");
  EXPECT_EQ(buffSigns(role(), 0)[0].count, 2);
}

TEST_F(RoleModel, AStatusLastsAsLongAsAnyBuffGivesIt) {
  tell(0, "AddBuff", R"({"id": "b1", "eft": [{"name": "kBEDazed"}]})");
  tell(0, "AddBuff", R"({"id": "b2", "eft": [{"name": "kBEDazed"}, {"name": "Shield", "val": 300}]})");
  tell(1, "Hurt", R"({"raw": 400, "eft": 200, "val": 600, "shield": 200})");
  EXPECT_EQ(role().shield, 100);
  EXPECT_EQ(role().hp, 600);
  tell(2, "ClrBuff", R"({"id": "b1", "eft": [{"name": "kBEDazed"}]})");
  // b2 still gives the status, so taking b1 away must not end it.
  EXPECT_TRUE(role().has(Status::Dazed));
  tell(2, "ClrBuff", R"({"id": "never", "eft": [{"name": "Shield"}]})");
  EXPECT_EQ(role().shield, 100) << "what nobody has can't end";
  tell(3, "ClrBuffs", R"({"all": true})");
  EXPECT_FALSE(role().has(Status::Dazed));
  EXPECT_EQ(role().shield, 0);
}

TEST_F(RoleModel, UnknownEventsChangeNothing) {
  EXPECT_FALSE(model.apply(line, RecordedEvent(1, "Moonwalk", {})));
  // A text in place of a number has to be survived. The call's result isn't checked.
  tell(1, "Hurt", R"({"val": "much"})");
  line.id = "ghost";
  EXPECT_FALSE(model.apply(line, RecordedEvent(1, "Hurt", {}))) << "it never came";
  // The event for the unknown id must not have created a fighter.
  EXPECT_EQ(model.roles().size(), 1u);
}

}  // namespace
}  // namespace qel
