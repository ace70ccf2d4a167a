/*
 * Tests the refining of equipment through requests, on one weapon whose slots already hold
 * numbers. A refining or a raise of limits first produces a preview, which a second request saves
 * or clears, and the tests check what happens to previews and saved values between these two
 * requests. Stars decide which slots are open, so resets of stars are tested here too.
 */
#include <gtest/gtest.h>

#include "TestServer.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"

namespace qel {
namespace {

using namespace protocol::develop;

/// Ann's hero H012 wears a weapon that has been refined many times.
class EquipServer : public TestServer {
 protected:
  static constexpr const char* kWeapon = R"({"heroId": "H012", "equipId": "H012_E1"})";

  // Three rounds of refining and saving give the slots numbers to compare with. The checks are
  // EXPECT because the ASSERT macros can't be used in a constructor.
  EquipServer() {
    winCampaign();
    change(kAnn, [](PlayerData& data) {
      data.set("player.level", 100);
      data.set(heroPath("H012"), json(R"({"level": 80, "equips": {"H012_E1": {"level": 60, "star": 3}}})"));
      for (const std::string& id : data.world().config().getKeysOfTable("Item")) give(data, Amounts{{id, 9000}});
      for (const char* id : {"IR_Gold", "IR_Diamond"}) give(data, Amounts{{id, 900'000'000}});
    });
    for (int i = 0; i < 3; ++i) {
      EXPECT_EQ(code(kEquipRefine, R"({"heroId": "H012", "equipId": "H012_E1", "special": true})"), 0);
      EXPECT_EQ(code(kEquipRefineSave, kWeapon), 0);
    }
  }
  // Looks the slot up again on each call, so a check after a request reads the new state. Places
  // count from 0, while positions of equipment count from 1.
  const EquipRefineSlot& slot(std::size_t place) { return *hero("H012").getEquipByPos(1)->getRefineSlotList()[place]; }
};

// Nothing is saved in the loop, so all twelve tries start from the same number and have the same
// highest gain. One of them must bring more than half of it.
TEST_F(EquipServer, ASpecialRefiningBringsSomethingButNotMoreThanTheTableAllows) {
  const Value& rule = slot(0).getConfig();
  const double most = rule["SpecialAttrLimitConstantRate"].number() * rule["SpecialAttrRefineInterval"].at(1).number();
  double best = 0;
  for (int i = 0; i < 12; ++i) {
    const double before = *slot(0).getAttribute().num;
    ASSERT_EQ(code(kEquipRefine, R"({"heroId": "H012", "equipId": "H012_E1", "special": true})"), 0);
    const double gain = *slot(0).getPreviewAttribute().num - before;
    EXPECT_GE(gain, 0);
    EXPECT_LE(gain, most + 1e-6);
    best = std::max(best, gain);
  }
  EXPECT_GT(best, most / 2) << "luck never comes";
}

// Both previews are open at once. The limit is saved first, so saving the number afterwards must
// neither drop its own preview nor put back the old limit.
TEST_F(EquipServer, SavingNumbersAndSavingLimitsDontDisturbEachOther) {
  ASSERT_EQ(code(kEquipRefine, R"({"heroId": "H012", "equipId": "H012_E1", "special": true})"), 0);
  const double number = *slot(0).getPreviewAttribute().num;
  ASSERT_EQ(code(kEquipRefineUpLimit, kWeapon), 0);
  const double limit = slot(0).getRaisedLimit();
  EXPECT_GT(limit, slot(0).getRefineLimit());
  ASSERT_EQ(code(kEquipRefineUpLimitSave, kWeapon), 0);
  ASSERT_EQ(code(kEquipRefineSave, kWeapon), 0);
  EXPECT_EQ(slot(0).getAttribute().num, number);
  EXPECT_EQ(slot(0).getRefineLimit(), limit) << "a raise that was paid for is there to stay";
}

// A raise lies between 1 and 4 percent of the limit, so a limit of 500 could rise by 20 at most.
// Clearing the raise after each round keeps the limit, and with it the range, the same for all
// eight.
TEST_F(EquipServer, ARaiseOfLimitsStaysWithinTheShownRange) {
  const auto raise = [this] { return slot(0).getRaisedLimit() - slot(0).getRefineLimit(); };
  const EquipGrowth growth(player().world());
  const double limit = slot(0).getRefineLimit(),
               most = growth.raiseLimitsAtBest(*hero("H012").getEquipByPos(1))[slot(0).getSlotId()];
  EXPECT_DOUBLE_EQ(most, 0.04 * limit);
  for (int i = 0; i < 8; ++i) {
    ASSERT_EQ(code(kEquipRefineUpLimit, kWeapon), 0);
    EXPECT_GE(raise(), 1);
    EXPECT_LE(raise(), most);
    EXPECT_EQ(code(kEquipRefineUpLimit, kWeapon), kAlreadyDone) << "what was paid for waits";
    ASSERT_EQ(code(kClearEquipRefineLimit, kWeapon), 0);
  }
}

// The second refining names slot 1 as locked, and the save comes after it. The saved number must
// be the one from the first preview.
TEST_F(EquipServer, RefiningAgainKeepsTheUnsavedResultsOfLockedSlots) {
  ASSERT_EQ(code(kEquipRefine, R"({"heroId": "H012", "equipId": "H012_E1", "special": true})"), 0);
  const std::string lock = slot(1).getSlotId();
  const double kept = *slot(1).getPreviewAttribute().num;
  ASSERT_EQ(
      code(kEquipRefine,
           Value::map({{"heroId", "H012"}, {"equipId", "H012_E1"}, {"special", true}, {"locks", Value::list({lock})}})),
      0);
  ASSERT_EQ(code(kEquipRefineSave, kWeapon), 0);
  EXPECT_EQ(slot(1).getAttribute().num, kept) << "the player liked it, and rolled for the others";
}

// Without stars the second slot has no effect, but its number stays stored. Raising the weapon
// back to three stars makes the same number count again.
TEST_F(EquipServer, AResetOfStarsLocksTheNumbersOfSlotsThatClose) {
  const auto counts = [this] { return slot(1).createEffectData().size() == 1; };
  const double number = *slot(1).getAttribute().num;
  ASSERT_TRUE(counts());
  ASSERT_EQ(code(kEquipStarReborn, R"({"heroId": "H012", "equipType": 1})"), 0);
  EXPECT_FALSE(counts());
  EXPECT_FALSE(slot(0).createEffectData().empty()) << "the first slot is open without a star";
  for (int star = 0; star < 3; ++star) EXPECT_EQ(code(kUpEquipStar, kWeapon), 0);
  EXPECT_TRUE(counts());
  EXPECT_EQ(slot(1).getAttribute().num, number);
}

// The three stars give back 1, 1 and 2 stones, 4 in all. A second reset finds no stars and is
// refused, so nothing is paid back twice.
TEST_F(EquipServer, AResetOfStarsGivesBackWhatWasPaid) {
  const std::int64_t before = held("IM_RichStone");
  const Value answer = ask(kEquipStarReborn, R"({"heroId": "H012", "equipType": 1})");
  EXPECT_EQ(held("IM_RichStone"), before + 1 + 1 + 2);
  EXPECT_EQ(answer["data"]["reward"].at(0)["code"].text(), "IM_RichStone");
  EXPECT_EQ(code(kEquipStarReborn, R"({"heroId": "H012", "equipType": 1})"), kConditionMissing);
}

}  // namespace
}  // namespace qel
