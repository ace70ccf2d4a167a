/*
 * Sends requests to a test server and compares what the player holds before and after with amounts
 * written into the tests. Tests set the player's data with change() where they need a certain
 * state, send requests with code(), ask() or spent(), and read the outcome from the bag, the
 * answer or the model of the world. The fixture fills the bag generously, so a refusal normally
 * comes from a rule and not from an empty purse. Later requests in a test build on what earlier
 * ones left behind, so their order matters. ChangedFields alters tables where a test has to tell
 * what was paid from what things cost now.
 */
#include <gtest/gtest.h>

#include "TestServer.h"
#include "protocol/develop.h"
#include "protocol/stage.h"
#include "qel/gameplay/develop/model/bag/Purchases.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/develop/model/skill/SkillSlots.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"
#include "qel/gameplay/stage/model/EliteStagePoint.h"

namespace qel {
namespace {

using namespace protocol::develop;

/// What everything costs. The numbers were computed from the tables by hand.
class Prices : public TestServer {
 protected:
  Prices() {
    winCampaign();
    change(kAnn, [](PlayerData& data) {
      data.set("player.level", 80);
      data.set("player.vipLevel", 15);
      // Items whose id starts with IM_ are given 5000 times, gold and diamonds a million times
      // each. Other IR_ items, such as stamina and skill points, get nothing here, so tests that
      // depend on their exact number set it themselves.
      for (const std::string& id : data.world().config().getKeysOfTable("Item"))
        if (id.starts_with("IM_")) give(data, Amounts{{id, 5000}});
      for (const char* id : {"IR_Gold", "IR_Diamond"}) give(data, Amounts{{id, 1'000'000}});
    });
  }
  using Possessions = std::map<std::string, std::int64_t>;
  // The map is a copy of the counts, so it still shows the old state after a request has changed
  // the bag. That lets spent() and the tests compare two moments.
  Possessions possessions() {
    Possessions all;
    for (const auto& [id, entry] : world().get<Bag>().entries()) all[id] = world().get<Bag>().count(id);
    return all;
  }
  /// What there is more of in the first: "IM_QualityUp 5, IR_Gold 800".
  static std::string surplus(const Possessions& more, const Possessions& less) {
    std::string text;
    // The text follows the sorted order of the map, so expected texts must name IM_ items before
    // IR_ ones, and IR_Gold before IR_SkillPoint. Ids that occur only in `less` are not visited.
    for (const auto& [id, count] : more) {
      const auto found = less.find(id);
      // An id without an entry in `less` counts as zero there: 3 against nothing gives 3. A count
      // that fell from 1035 to 1000 gives -35 and is dropped below.
      const std::int64_t extra = count - (found == less.end() ? 0 : found->second);
      if (extra > 0) text += (text.empty() ? "" : ", ") + id + " " + std::to_string(extra);
    }
    return text;
  }
  /// What a request takes.
  std::string spent(int opcode, const char* params) {
    // Only losses are reported, because whatever the request brought has a negative surplus. A
    // granted request that takes nothing gives an empty text, while a refused one gives "refused "
    // and its code, so a free request and a refusal can't be confused.
    const Possessions before = possessions();
    const int refused = code(opcode, params);
    return refused ? "refused " + std::to_string(refused) : surplus(before, possessions());
  }
};

// Each row is one request for hero H002 with its price. Several come in pairs that differ in one
// thing, to show what the price depends on: an inner point of page 2 costs 10 and 10000 instead of
// 5 and 5000, and a fourth star of a piece takes 4 stones where the first takes 1.
TEST_F(Prices, GrowthCostsWhatTheTablesSay) {
  const struct {
    const char* what;
    // Data of hero H002 before the request.
    const char* hero;
    int opcode;
    // The loop adds the heroId, so a row gives only the other parameters.
    const char* params;
    const char* spent;
  } cases[] = {
      {"two skill levels", "{}", kHeroSkillUp, R"({"slotId": "Skill1", "upTimes": 2})", "IR_Gold 35, IR_SkillPoint 2"},
      {"a later skill level", R"({"skills": {"Skill1": {"level": 9}}})", kHeroSkillUp, R"({"slotId": "Skill1"})",
       "IR_Gold 171, IR_SkillPoint 1"},
      {"an inner point", "{}", kUpInnerAttributePoint, R"({"index": 1})", "IM_Potential 5, IR_Gold 5000"},
      {"an inner point of page 2", R"({"innerAttr": {"page": 2}})", kUpInnerAttributePoint, R"({"index": 1})",
       "IM_Potential 10, IR_Gold 10000"},
      {"quality", R"({"quality": 10})", kHeroEvolutionUp, "{}", "IM_QualityUp 5, IR_Gold 800"},
      {"a star", R"({"star": 3})", kHeroStarUp, "{}", "IM_FH002 60, IR_Gold 27000"},
      {"a piece's first star", "{}", kUpEquipStar, R"({"equipId": "H002_E1"})", "IM_RichStone 1"},
      {"a piece's fourth star", R"({"equips": {"H002_E1": {"level": 30, "star": 3}}})", kUpEquipStar,
       R"({"equipId": "H002_E1"})", "IM_RichStone 4"},
      {"a second awakening", R"({"equips": {"H002_E1": {"star": 5, "evolve": 1}}})", kAwakenEquip,
       R"({"equipId": "H002_E1"})", "IM_H002_E1 2"},
      {"a piece's level", R"({"equips": {"H002_E1": {"level": 3}}})", kUpEquipLevel, R"({"equipId": "H002_E1"})",
       "IR_Gold 39"},
      {"breaking through a potential", R"({"potentials": {"1": {"open": 1, "lv": 99}}})", kPotentialBreak,
       R"({"index": 1})", "IM_Potential 40"},
      {"pieces of one hero for those of any", "{}", kDebrisChange, R"({"itemId": "IM_FH002", "amount": 3})",
       "IM_FAll11 3"},
  };
  for (const auto& c : cases) {
    // The hero is built anew for each row, so no row inherits what an earlier one bought. The
    // row's fields are laid over these defaults one by one at the top level; a row that names
    // "equips" therefore has to state all that matters about the pieces, as the level 10 given
    // here isn't merged into it.
    Value before = json(R"({"level": 50, "star": 1, "quality": 30, "equips": {"H002_E1": {"level": 10}}})");
    const Value special = json(c.hero);
    for (const auto& [field, value] : special.members()) before.set(field, value);
    change(kAnn, [&](PlayerData& data) { data.set(heroPath("H002"), before); });
    Value params = json(c.params);
    params.set("heroId", "H002");
    EXPECT_EQ(spent(c.opcode, writeJson(params).c_str()), c.spent) << c.what;
  }
}

// Here surplus() gets its arguments the other way round, so it tells what came in; what was handed
// over isn't looked at. Amounts have to multiply: three items with 20 stamina bring 60, and two
// boxes bring 10 pieces, which is 5 from each.
TEST_F(Prices, WhoeverTradesSeveralThingsAtOnceGetsAsManyTimesAsMuch) {
  const struct {
    int opcode;
    const char *params, *brought;
  } cases[] = {
      {kDebrisChange, R"({"itemId": "IM_FH002", "amount": 3})", "IM_FH002 3"},
      {kChangeSuperDebris, R"({"amount": 4})", "IM_FAll14 4"},
      {kComposeItem, R"({"itemId": "IM_FH002_E3", "amount": 2})", "IM_H002_E3 2"},
      {kUseItem, R"({"itemId": "IM_Power20", "amount": 3})", "IR_Power 60"},
      {kUseItem, R"({"itemId": "IM_BoxSnippetR", "amount": 2, "index": 2})", "IM_FH011 10"},
      {kSellItem, R"({"itemId": "IM_Cocoa2", "amount": 10})", "IR_Gold 2500"},
      {kBuyEatItem, R"({"itemId": "IM_Cocoa2", "amount": 7})", "IM_Cocoa2 7"},
  };
  for (const auto& c : cases) {
    // Taken again for each row, because the bag carries over from one trade to the next.
    const Possessions before = possessions();
    EXPECT_EQ(code(c.opcode, c.params), 0) << c.params;
    EXPECT_EQ(surplus(possessions(), before), c.brought) << c.params;
  }
}

// The price depends on how many purchases the day has already seen, so one request for several
// adds up different prices. The count starts again on the next day.
TEST_F(Prices, DailyBuysGrowDearerAndEnd) {
  EXPECT_EQ(spent(kBuyGold, R"({"times": 3})"), "IR_Diamond 80") << "20, 20, 40";
  EXPECT_EQ(spent(kBuyGold, R"({"times": 2})"), "IR_Diamond 100") << "40, 60";
  // Five of the seven purchases are used by now. Three more would make eight, so the whole request
  // is refused instead of being filled with the two that are left.
  EXPECT_EQ(code(kBuyGold, R"({"times": 3})"), kNoTimesLeft) << "seven a day";
  clock.advance(24 * 3600);
  // After the clock has moved to the next day, the player's data is requested again, as at a
  // login, before the new day's prices are checked.
  ask(kRequestPlayerInfo);
  EXPECT_EQ(spent(kBuyGold, R"({"times": 1})"), "IR_Diamond 20");
  {
    // The block limits the life of `lucky`, which holds the changed constant, to this one
    // purchase.
    const ChangedFields lucky("ConfigValue", "BuyGold_Double", "content", 1);
    const std::int64_t gold = held("IR_Gold");
    const Value bought = ask(kBuyGold, R"({"times": 1})")["data"]["golds"].at(0);
    EXPECT_EQ(bought["factor"].integer(), 2);
    // The answer's "gold" is the amount before the factor is applied, so the bag has to grow by
    // twice that number.
    EXPECT_EQ(held("IR_Gold"), gold + 2 * bought["gold"].integer()) << "what counts double arrives double";
  }
  EXPECT_EQ(spent(kGetHeroSoul, R"({"soulId": "1001"})"), "IM_FSoul1001 40") << "two stars";
  EXPECT_EQ(spent(kUpHeroSoul, R"({"soulId": "1001"})"), "IM_SoulCrystal 20, IR_Gold 1000");
  EXPECT_EQ(spent(kUpHeroSoul, R"({"soulId": "1001"})"), "IM_SoulCrystal 40, IR_Gold 2000");
}

// Three tries a day can be renewed three times, for 20, 40 and 60 diamonds. A fourth renewal is
// refused even though the player has diamonds enough.
TEST_F(Prices, MoreTriesAtEliteStagesGrowDearerAndAreLimitedPerDay) {
  const char* point = R"({"pointId": "E01P01", "wipeTimes": 3})";
  change(kAnn, [](PlayerData& data) {
    data.set(protocol::stage::pointPath("E01", "E01P01", "stars"), 3);
    data.set("player.level", 100);
  });
  for (const char* price : {"IR_Diamond 20", "IR_Diamond 40", "IR_Diamond 60"}) {
    // Stamina is topped up in each round, so that the second sweep fails for want of tries and not
    // for want of stamina.
    change(kAnn, [](PlayerData& data) { give(data, Amounts{{"IR_Power", 100}}); });
    EXPECT_EQ(code(protocol::stage::kWipeStage, point), 0);
    EXPECT_EQ(code(protocol::stage::kWipeStage, point), kNoTimesLeft);
    EXPECT_EQ(spent(protocol::stage::kResetStageTimes, point), price);
  }
  // Uses one of the three tries that the last renewal brought, which leaves the two that the model
  // must show below.
  EXPECT_EQ(code(protocol::stage::kWipeStage, R"({"pointId": "E01P01", "wipeTimes": 1})"), 0);
  // Looks the point up anew at each call, so the count read is the one after the latest request.
  // The cast to a reference throws if the point is not an elite one, which would fail the test.
  const auto& elite = [this]() -> EliteStagePoint& {
    return dynamic_cast<EliteStagePoint&>(*world().get<Stages>().getPointById("E01P01"));
  };
  EXPECT_EQ(elite().getChallengeTimes(), 2);
  EXPECT_EQ(code(protocol::stage::kWipeStage, R"({"pointId": "E01P01", "wipeTimes": 2})"), 0);
  EXPECT_EQ(code(protocol::stage::kResetStageTimes, point), kNoTimesLeft);
  clock.advance(24 * 3600);
  ask(kRequestPlayerInfo);
  EXPECT_EQ(elite().getChallengeTimes(), 3);
  // One try is used and two are left over, so the next day must fill the count up to 3 and not add
  // three to the rest.
  EXPECT_EQ(code(protocol::stage::kWipeStage, R"({"pointId": "E01P01", "wipeTimes": 1})"), 0);
  clock.advance(24 * 3600);
  ask(kRequestPlayerInfo);
  EXPECT_EQ(elite().getChallengeTimes(), 3) << "one used try is forgotten, too";
}

// One request raises all unlocked skills that can be strengthened, each by the full number and not
// by a share of it. Skill1 starts at level 4 to show that the step counts from a skill's own
// level: it must end at 14.
TEST_F(Prices, EachSkillRisesByAsManyLevelsAsTheButtonSays) {
  change(kAnn, [](PlayerData& data) {
    data.set(heroPath("H002"), json(R"({"level": 50, "star": 1, "quality": 30, "skills": {"Skill1": {"level": 4}}})"));
    data.set("player.bag.IR_SkillPoint", Value::map({{"count", 500}, {"time", data.world().serverMillis()}}));
  });
  // Slots and levels are copied before the request, because the model shows only the new levels
  // afterwards.
  std::map<std::string, int> before;
  for (const Skill* skill : hero("H002").getSkillList().getStrengthenSkills())
    if (!skill->getLock()) before[skill->getSlotId()] = skill->getLevel();
  // With a single skill, raising just one would look the same as raising each.
  ASSERT_GT(before.size(), 1u);
  ASSERT_EQ(code(kHeroSkillQuickLvUp, R"({"heroId": "H002", "upTimes": 10})"), 0);
  for (const auto& [slot, level] : before)
    EXPECT_EQ(hero("H002").getSkillList().getSkillBySlotId(slot)->getLevel(), level + 10) << slot;
}

// The limit is 1000. A purchase is cut down to what still fits, but an item from the bag is
// refused when any of its stamina would be lost.
TEST_F(Prices, StaminaIsSoldAsFarAsItCanBeHeld) {
  const auto hold = [this](int stamina) {
    change(kAnn, [stamina](PlayerData& data) {
      data.set("player.bag.IR_Power", Value::map({{"count", stamina}, {"time", data.world().serverMillis()}}));
    });
  };
  // 970 leaves room for 30. The purchase costs its full 20 diamonds all the same and ends at
  // exactly 1000, so the next one is refused as full.
  hold(970);
  EXPECT_EQ(Purchases(world()).energy().amount, 30) << "no more is promised";
  EXPECT_EQ(spent(kBuyEnergy, "{}"), "IR_Diamond 20");
  EXPECT_EQ(world().get<Bag>().count(CurrencyIdKind::kPower), 1000);
  EXPECT_EQ(spent(kBuyEnergy, "{}"), "refused " + std::to_string(kFull));
  // An item with stamina can't be used either when the player can't hold all of it.
  const char* bag = R"({"itemId": "IM_Power60", "amount": 1})";
  // Both sides of the limit for an item with 60: 941 + 60 = 1001 is one too many, while 940 + 60 =
  // 1000 just fits.
  hold(941);
  EXPECT_EQ(spent(kUseItem, bag), "refused " + std::to_string(kFull));
  hold(940);
  EXPECT_EQ(spent(kUseItem, bag), "IM_Power60 1");
}

// Unlike gold for diamonds, the price doesn't rise with the number: 100 pieces cost 100 times
// 2500. A request may ask for 100 at most, and the player could pay for 101, so the last refusal
// is about the number alone.
TEST_F(Prices, ExpItemsCostTheSameEach) {
  EXPECT_EQ(spent(kBuyEatItem, R"({"itemId": "IM_Cocoa2", "amount": 1})"), "IR_Gold 2500");
  EXPECT_EQ(spent(kBuyEatItem, R"({"itemId": "IM_Cocoa2", "amount": 100})"), "IR_Gold 250000");
  EXPECT_EQ(spent(kBuyEatItem, R"({"itemId": "IM_Cocoa2", "amount": 101})"), "refused " + std::to_string(kBadRequest));
}

TEST_F(Prices, RaisingAPieceByAllLevelsCostsTheirSum) {
  // The hero has no entry for the piece, so it is raised from level 1. The sum is 10 * 45 + 285 =
  // 735. The single step from level 3 in the table of growth costs follows the same formula: 30 +
  // 9 = 39.
  change(kAnn, [](PlayerData& data) { data.set(heroPath("H002"), json(R"({"level": 9, "star": 1, "quality": 10})")); });
  // Each level l costs 10 l + l * l; these are the levels from 1 to 9.
  EXPECT_EQ(spent(kOnceUpEquipLevel, R"({"heroId": "H002", "equipId": "H002_E1"})"), "IR_Gold 735");
}

// The server has to refuse these slots itself, whatever a client offers. The skills are found by
// slot type and not by id, so the test follows the hero's tables.
TEST_F(Prices, RegularAttacksAndStarSkillsCanNotBeRaised) {
  change(kAnn, [](PlayerData& data) { data.set(heroPath("H002"), json(R"({"level": 50, "star": 3})")); });
  int refused = 0;
  for (const auto& skill : hero("H002").getSkillList().getSkills()) {
    if (skill->getSlotType() != SkillSlotType::kNormal && skill->getSlotType() != SkillSlotType::kStarSkill) continue;
    EXPECT_EQ(code(kHeroSkillUp, Value::map({{"heroId", "H002"}, {"slotId", skill->getSlotId()}})), kBadRequest);
    ++refused;
  }
  // Without this the test would also pass if the hero had no such skill and the loop checked
  // nothing.
  EXPECT_GT(refused, 0);
}

// A refusal carries a code and a sentence for the player. With no gold the sentence names the
// currency as the game's texts call it; once money is there, the limit of the levels is the reason
// given.
TEST_F(Prices, ARefusalNamesWhatIsMissing) {
  change(kAnn, [](PlayerData& data) {
    data.set(heroPath("H002"), json(R"({"level": 9, "star": 1, "quality": 10})"));
    data.set("player.bag.IR_Gold.count", 0);
  });
  const auto reason = [this](int opcode, const char* params) {
    const Value answer = ask(opcode, params);
    return std::to_string(answer["resCode"].integer()) + ": " + answer["reason"].text();
  };
  const std::string missing = std::to_string(kNotEnough) + ": You need more of this: Sequins.";
  EXPECT_EQ(reason(kHeroSkillQuickLvUp, R"({"heroId": "H002", "upTimes": 5})"), missing);
  EXPECT_EQ(reason(kOnceUpEquipLevel, R"({"heroId": "H002", "equipId": "H002_E1"})"), missing);
  // With gold and skill points at hand, the first request for ten levels is granted. The next five
  // are refused for the level alone, which shows that kNotEnough isn't used for a hero who can't
  // rise further.
  change(kAnn, [](PlayerData& data) {
    give(data, Amounts{{"IR_Gold", 900'000}});
    data.set("player.bag.IR_SkillPoint", Value::map({{"count", 500}, {"time", data.world().serverMillis()}}));
  });
  EXPECT_EQ(code(kHeroSkillQuickLvUp, R"({"heroId": "H002", "upTimes": 10})"), 0);
  EXPECT_EQ(code(kHeroSkillQuickLvUp, R"({"heroId": "H002", "upTimes": 5})"), kLevelLimit) << "nothing is missing";
}

// A refund has to come from a record of what was paid and not from the current table. The step is
// bought for 800 gold, the table is then changed to 90000, and the reset must still give back 800.
TEST_F(Prices, AResetGivesBackWhatWasPaidWhateverItCostsNow) {
  change(kAnn, [](PlayerData& data) { data.set(heroPath("H002"), json(R"({"level": 50, "quality": 10})")); });
  ASSERT_EQ(spent(kHeroEvolutionUp, R"({"heroId": "H002"})"), "IM_QualityUp 5, IR_Gold 800");
  ASSERT_EQ(code(kUpHeroSoul, R"({"soulId": "H002_Soul"})"), 0);
  const ChangedFields dear("HeroQualityUp", "10", "Cost", json(R"([{"id": "IR_Gold", "amount": 90000}])"));
  const std::int64_t gold = held("IR_Gold");
  EXPECT_EQ(code(kHeroQualityReborn, R"({"heroId": "H002"})"), 0);
  EXPECT_EQ(held("IR_Gold"), gold + 800);
  // The refund can be had only once: the first reset has used up the record of the payment.
  EXPECT_EQ(code(kHeroQualityReborn, R"({"heroId": "H002"})"), kConditionMissing) << "nothing is left to take back";
  EXPECT_EQ(hero("H002").getSoulSlotById("H002_SS1")->getSoulId(), "") << "its place is closed";
  // Climbing again, now at the changed price, opens the place of the soul that belongs to the
  // hero. The level 2 it was raised to before the reset must still be there, as a reset of quality
  // doesn't touch the soul's own progress.
  EXPECT_EQ(code(kHeroEvolutionUp, R"({"heroId": "H002"})"), 0);
  EXPECT_EQ(player().at(soulPath("H002_Soul") + ".level").integer(), 2) << "its fixed soul has kept its level";
}

// The same rule as for quality, for stars of pieces and levels of souls. Several payments are made
// before the reset, so the refund has to be their sum: the soul alone took 20 + 40 crystals and
// 1000 + 2000 gold.
TEST_F(Prices, StarsAndSoulsGiveBackWhatWasPaidWhateverTheyCostNow) {
  change(kAnn, [](PlayerData& data) {
    data.set(heroPath("H002"),
             json(R"({"level": 80, "equips": {"H002_E1": {"level": 60}, "H002_E2": {"level": 60}}})"));
  });
  ASSERT_EQ(code(kGetHeroSoul, R"({"soulId": "1001"})"), 0);
  // Goes through the ids of the Item table and not through the bag, so two results have the same
  // keys even if an item has no entry in one of them. Diamonds are left out, so nothing is said
  // here about what a reset itself may cost.
  const auto inAll = [&] {
    std::map<std::string, std::int64_t> all;
    for (const std::string& id : testConfig().getKeysOfTable("Item")) all[id] = held(id);
    all.erase("IR_Diamond");
    return all;
  };
  // Taken after the soul was acquired, so the pieces paid for the soul itself are not expected
  // back.
  const auto before = inAll();
  // H002_E1 gets two stars and H002_E2 one, so the refund must keep the pieces apart and add up
  // more than one step.
  for (const char* piece : {"H002_E1", "H002_E2", "H002_E1"})
    ASSERT_EQ(code(kUpEquipStar, Value::map({{"heroId", "H002"}, {"equipId", piece}})), 0);
  for (int i = 0; i < 2; ++i) ASSERT_EQ(code(kUpHeroSoul, R"({"soulId": "1001"})"), 0);
  // Makes sure that something was paid at all; otherwise the comparison after the resets would
  // prove nothing.
  ASSERT_NE(inAll(), before);

  ChangedFields dear("HeroEquipBase", "H002_E1", "StarUpCost", json(R"([[{"id": "IR_Gold", "amount": 90000}]])"));
  dear.set("ConfigValue", "HeroSoul_LevelUpCost", "content", json(R"([{"id": "IR_Gold", "amount": 90000}])"));
  for (const int piece : {1, 2})
    EXPECT_EQ(code(kEquipStarReborn, Value::map({{"heroId", "H002"}, {"equipType", piece}})), 0);
  // The first round gives back payments made at the old prices. Its last step raises the soul
  // again at the changed price, and the second round must return exactly that. If the first
  // payments were still on record, the player would end up with more than before.
  for (const char* what : {"all that was paid", "and what came back once isn't owed again"}) {
    EXPECT_EQ(code(kSoulCostRebirth, R"({"soulId": "1001"})"), 0);
    EXPECT_EQ(inAll(), before) << what;
    ASSERT_EQ(code(kUpHeroSoul, R"({"soulId": "1001"})"), 0);
  }
}

// Missing materials can be replaced by diamonds, yet a reset must return the same things on either
// way. The first pass pays with materials and remembers the refund, the second pays with diamonds
// and compares.
TEST_F(Prices, DiamondsForMissingMaterialsComeBackAsMaterials) {
  Value back;
  for (const int step : {int{kUpEquipQuality}, int{kUpEquipQualityByDiamond}}) {
    // Sets the hero back to the same state for each pass. For the second the material is removed
    // from the bag, so that the diamonds have something to replace.
    change(kAnn, [step](PlayerData& data) {
      data.set(heroPath("H002"), json(R"({"level": 80, "equips": {"H002_E1": {"level": 32}}})"));
      if (step == kUpEquipQualityByDiamond) data.remove("player.bag.IM_QS201");
    });
    ASSERT_EQ(code(step, R"({"heroId": "H002", "equipId": "H002_E1"})"), 0);
    const Value given = ask(kEquipQualityReborn, R"({"heroId": "H002"})")["data"];
    if (back.present()) EXPECT_EQ(writeJson(given), writeJson(back));
    back = given;
  }
}

// Three free resets a day; the fourth is refused and leaves the soul raised, so the paid reset
// right after it still has something to undo.
TEST_F(Prices, ASoulIsResetForFreeOnlyAFewTimesADay) {
  ASSERT_EQ(code(kGetHeroSoul, R"({"soulId": "1001"})"), 0);
  for (int i = 0; i < 3; ++i) {
    ASSERT_EQ(code(kUpHeroSoul, R"({"soulId": "1001"})"), 0);
    EXPECT_EQ(code(kSoulFreeRebirth, R"({"soulId": "1001"})"), 0);
  }
  ASSERT_EQ(code(kUpHeroSoul, R"({"soulId": "1001"})"), 0);
  EXPECT_EQ(code(kSoulFreeRebirth, R"({"soulId": "1001"})"), kNoTimesLeft);
  EXPECT_EQ(code(kSoulCostRebirth, R"({"soulId": "1001"})"), 0);
}

/// Two heroes may wear the same soul. The soul that a hero is born with can't be taken off.
TEST_F(Prices, ASoulIsWornOnceByEachOfTwoHeroes) {
  change(kAnn, [](PlayerData& data) {
    for (const char* hero : {"H002", "H012", "H015"})
      data.set(heroPath(hero), json(R"({"level": 80, "quality": 50, "star": 6})"));
  });
  // Slot ids are made of the hero and a number: hero H002 and slot 2 give "H002_SS2".
  const auto put = [this](const char* hero, int slot) {
    const std::string id = hero;
    return code(kPutHeroSoul,
                Value::map({{"heroId", id}, {"slotId", id + "_SS" + std::to_string(slot)}, {"soulId", "1001"}}));
  };
  const auto move = [this](const char* from, const char* fromSlot, const char* to, const char* slot, const char* soul) {
    return code(
        kDownAndPutHeroSoul,
        Value::map(
            {{"fromHeroId", from}, {"fromSlotId", fromSlot}, {"heroId", to}, {"slotId", slot}, {"soulId", soul}}));
  };
  ASSERT_EQ(code(kGetHeroSoul, R"({"soulId": "1001"})"), 0);
  EXPECT_EQ(put("H002", 2), 0);
  // One hero can't wear the soul twice, which is a different answer from the one that a third hero
  // gets below.
  EXPECT_EQ(put("H002", 3), kAlreadyDone);
  EXPECT_EQ(put("H012", 3), 0);
  EXPECT_EQ(put("H015", 3), kConditionMissing) << "two wear it";
  ASSERT_EQ(code(kGetHeroSoul, R"({"soulId": "1006"})"), 0);
  // Soul 1001 is offered as material while two heroes wear it, and that is why the request has to
  // fail.
  const char* making =
      R"({"soulId": "1101", "costList": {"Item1": ["1006"], "Item2": ["1001", "IM_FSoul1002", "IM_FSoul1003"]}})";
  EXPECT_EQ(code(kHeroSoulCompare, making), kBadRequest) << "nor is it made into another one meanwhile";
  // Moving within one hero is no second wearing: the old slot is emptied and the new one filled.
  // Moving the soul on to H012 fails, because that hero already wears it in slot 3.
  EXPECT_EQ(move("H002", "H002_SS2", "H002", "H002_SS3", "1001"), 0);
  EXPECT_EQ(hero("H002").getSoulSlotById("H002_SS3")->getSoulId(), "1001");
  EXPECT_EQ(hero("H002").getSoulSlotById("H002_SS2")->getSoulId(), "");
  EXPECT_EQ(move("H002", "H002_SS3", "H012", "H012_SS2", "1001"), kAlreadyDone);

  // The soul a hero is born with lies in the first slot. It must exist, or the refused move below
  // would only show that an empty slot can't be moved.
  const std::string own = hero("H012").getSoulSlotById("H012_SS1")->getSoulId();
  ASSERT_FALSE(own.empty());
  // The answer is ignored on purpose of the check that follows: whether the slot is awakened or
  // not, its own soul has to stay.
  code(kAwakenHeroSoulSlot, R"({"heroId": "H012", "slotId": "H012_SS1"})");
  EXPECT_EQ(move("H012", "H012_SS1", "H012", "H012_SS2", own.c_str()), kBadRequest);
  // Lower quality closes slots of H002. Any refusal will do here, so the test doesn't depend on
  // which of the broken rules is reported first.
  change(kAnn, [](PlayerData& data) { data.set(heroPath("H002", "quality"), 10); });
  EXPECT_NE(move("H012", "H012_SS3", "H002", "H002_SS3", "1001"), 0) << "that slot is closed";
}

// A mask is paid when it is first placed and is free from then on, also after another one has
// taken its slot. The skill of the hall depends on the value of the masks that lie in it at that
// moment.
TEST_F(Prices, AMaskIsPaidOnceAndTheSkillOfAHallNeedsValuableMasks) {
  change(kAnn, [](PlayerData& data) {
    for (const char* hero : {"H002", "H008"}) data.set(heroPath(hero), json(R"({"level": 80, "star": 6})"));
  });
  const auto placeMask = [this](const char* slot, const char* mask) {
    const Value params = Value::map({{"hallId", "Hall001"}, {"slotId", slot}, {"heritageId", mask}});
    return spent(kChangeHeritageHero, writeJson(params).c_str());
  };
  const char* hall = R"({"hallId": "Hall001"})";
  EXPECT_EQ(placeMask("Hall001_S1", "Heritage_H002"), "refused " + std::to_string(kLocked));
  // An empty text means that the request was granted and took nothing; a refusal would read
  // "refused" and a code.
  EXPECT_EQ(spent(kUnLockHeritage, hall), "");
  EXPECT_EQ(placeMask("Hall001_S1", "Heritage_H002"), "IM_FH002 20, IR_Gold 50000");
  EXPECT_EQ(placeMask("Hall001_S1", "Heritage_H002_Night"), "IM_FH002 40, IR_Gold 50000");
  EXPECT_EQ(placeMask("Hall001_S1", "Heritage_H002"), "");
  // The more valuable mask has to be the one left in the slot, as the 160 counted in the next
  // check are its value.
  EXPECT_EQ(placeMask("Hall001_S1", "Heritage_H002_Night"), "");
  EXPECT_EQ(spent(kUpHeritageSkill, hall), "refused " + std::to_string(kConditionMissing)) << "160 of 300";
  // The second slot adds another 160. The sum of 320 reaches the 300 for the first step of the
  // skill but not the 400 for the next.
  EXPECT_EQ(placeMask("Hall001_S2", "Heritage_H008_Night"), "IM_FH008 40, IR_Gold 50000");
  EXPECT_EQ(spent(kUpHeritageSkill, hall), "IM_Potential 50, IR_Gold 100000");
  EXPECT_EQ(spent(kUpHeritageSkill, hall), "refused " + std::to_string(kConditionMissing)) << "320 of 400";
  // The table has one entry for each step, so its size is the highest level, and the test stays
  // valid when steps are added.
  const std::size_t highest = testConfig().constant("Heritage_SkillValue").size();
  change(kAnn, [=](PlayerData& data) { data.set(kDevelop + "inheritanceMuseumData.Hall001.skill.level", highest); });
  EXPECT_EQ(spent(kUpHeritageSkill, hall), "refused " + std::to_string(kLevelLimit));
}

// The answer is a key of a text, and an empty one means that the name was accepted. Invisible
// characters, marks without a letter or piled up on one, and direction marks are bad. Full-width
// letters, hyphens and variation selectors don't hide a forbidden word. Harmless names that merely
// contain such letters, inside a word or across two words joined by a capital, must pass.
TEST_F(Prices, NamesAreJudgedByWhatTheyLookLike) {
  const struct {
    const char* name;
    const char* answer;
  } cases[] = {{"Ann", ""},
               {"A", "Name_TooShort"},
               {"Ann of the Lamps", "setting_tips1"},
               {"AnnOfTheManyLamps", "Name_TooLong"},
               {"An\u00A0n", "setting_tips1"},
               {"An\u200Bn", "Name_Bad"},
               {"\u202Ennа", "Name_Bad"},
               {"An{n}", "Name_Bad"},
               {"Bastard", "Name_Forbidden"},
               {"Bas-tard", "Name_Forbidden"},
               {"\uFF22astard", "Name_Forbidden"},
               {"\u0301\u0301\u0301", "Name_Bad"},
               {"A\u0301\u0302\u0303nn", "Name_Bad"},
               {"Ann\u2764\uFE0F", ""},
               {"\uFE0FAnn", "Name_Bad"},
               {"Ba\uFE0Fstard", "Name_Forbidden"},
               {"bigbastard", "Name_Forbidden"},
               {"FishCunt", "Name_Forbidden"},
               {"Scunthorpe", ""},
               {"NightWatch", ""},
               {"RabbitChef", ""},
               {"BrassLute", ""},
               {"", "Name_Empty"}};
  for (const auto& c : cases)
    EXPECT_EQ(ask(kChangePlayerName, Value::map({{"nickname", c.name}}))["data"]["errorCode"].text(), c.answer)
        << c.name;
}

// The saved team has six heroes, but a stage decides how many of them fight. The same team enters
// the first stage with six and the elite stage with four.
TEST_F(Prices, AFightTakesNoMoreHeroesThanItsFormationHolds) {
  change(kAnn, [](PlayerData& data) {
    for (const char* hero : {"H002", "H012", "H015", "H028", "H014", "H007"})
      data.set(heroPath(hero), json(R"({"level": 60, "quality": 40, "star": 3})"));
    data.set("player.teams.MAIN",
             json(R"({"waves": [{"1": "H002", "2": "H012", "3": "H015", "4": "H028", "5": "H014", "6": "H007"}]})"));
  });
  // Counts the heroes in the formation that the server sends back for the fight, not those in the
  // saved team.
  const auto fighters = [this](const char* point) {
    const Value entered = ask(protocol::stage::kEnterStage, Value::map({{"pointId", point}}));
    EXPECT_EQ(entered["resCode"].integer(), 0);
    return entered["data"]["playerData"]["waves"].at(0)["formation"].size();
  };
  EXPECT_EQ(fighters("M01P01"), 6u);
  EXPECT_EQ(fighters("E01P01"), 4u);
}

}  // namespace
}  // namespace qel
