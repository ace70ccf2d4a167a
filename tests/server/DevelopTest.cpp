/*
 * Sends develop requests to a test server and checks the answer codes together with the player
 * data and the models read from it. A test first brings its player into the needed state, through
 * winCampaign and grant or by writing the data directly with change, then sends requests with code
 * or ask and reads the result back with held, hero or player. Time passes through clock.advance,
 * so waiting times and refills can be checked to the second. Many requests build on what earlier
 * ones of the same test have left behind, so their order matters.
 */
#include <gtest/gtest.h>

#include "TestServer.h"
#include "protocol/develop.h"
#include "protocol/mailbox.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "support/DatabaseFile.h"

namespace qel {
namespace {

using namespace protocol::develop;

using DevelopServer = TestServer;

// The automatic line-up is requested first, since the checks read the MAIN team that it fills.
// Position 1 has to hold H014, while H002 may stand anywhere in the team.
TEST_F(DevelopServer, StartsWithATeamThatCanFight) {
  ask(kAutoEmbattle, R"({"teamId": "MAIN"})");
  EXPECT_EQ(held("IR_Power"), 160);
  EXPECT_EQ(held("IR_Diamond"), 200);
  const Team& team = world().get<TeamBook>().activeTeam(TeamType::kMain);
  EXPECT_EQ(team.getMemberHeroId(1), "H014") << "the guard stands in front";
  EXPECT_TRUE(team.isInTeam("H002"));
}

// Brings one hero through seven kinds of growth. After each, its combat value must have risen, so
// a growth that is stored but not counted in the combat value fails as well.
TEST_F(DevelopServer, HeroesGrowAndPayForIt) {
  winCampaign();
  // Raises the player's level first, because heroes can't be higher.
  grant("IR_Exp", 5000);
  grant("IR_Gold", 1'000'000);
  for (const char* id : {"IM_Cocoa3", "IM_QualityUp", "IM_FH014", "IM_RichStone", "IM_QS201", "IM_EquipUp21"})
    grant(id, 200);

  struct Step {
    const char* what;
    int opcode;
    const char* params;
  };
  // The steps share one hero and nothing is reset in between, so a later step starts from the
  // levels and qualities that the earlier ones have reached.
  const Step steps[] = {
      {"level", kUseCommonExpItems, R"({"heroId": "H014", "items": [{"itemId": "IM_Cocoa3", "amount": 3}]})"},
      {"quality", kHeroEvolutionUp, R"({"heroId": "H014"})"},
      {"star", kNewHeroStarUp, R"({"heroId": "H014"})"},
      {"skill", kHeroSkillUp, R"({"heroId": "H014", "slotId": "Passive1", "upTimes": 2})"},
      {"equipment levels", kOnceUpEquipLevel, R"({"heroId": "H014", "equipId": "H014_E1"})"},
      {"equipment quality", kUpEquipQuality, R"({"heroId": "H014", "equipId": "H014_E1"})"},
      {"equipment star", kUpEquipStar, R"({"heroId": "H014", "equipId": "H014_E1"})"},
  };
  for (const Step& step : steps) {
    // A skill slot has to be unlocked before it can be raised. This happens before the combat
    // value is read, so a gain from unlocking can't pass for a gain from the two skill levels.
    if (step.opcode == kHeroSkillUp) {
      ASSERT_EQ(code(kUnLockHeroSkill, R"({"heroId": "H014", "slotId": "Passive1"})"), 0);
    }
    const double combat = hero("H014").getCombat();
    ASSERT_EQ(code(step.opcode, step.params), 0) << step.what;
    EXPECT_GT(hero("H014").getCombat(), combat) << step.what;
  }
  // 200 were granted and the level step used 3, so 197 also shows that none of the later steps has
  // taken this item.
  EXPECT_EQ(held("IM_Cocoa3"), 197);
  EXPECT_EQ(hero("H002").getLevel(), 1) << "nobody else has grown";
}

// Sends requests that must fail, each with its own code, and compares the player's whole data with
// one snapshot taken before the first. Since the snapshot is never renewed, a change made by one
// case also shows up as a failure in the cases after it.
TEST_F(DevelopServer, RefusesWithoutChangingAnything) {
  winCampaign();
  const Value before = player().tree();
  struct Case {
    int expected;
    int opcode;
    const char* params;
  };
  // The cases cover heroes that aren't owned, missing parameters, negative and fractional amounts,
  // items of the wrong kind, one hero placed twice in a wave and features that are still locked.
  // The team id "a.b" is refused too: a dot separates the steps of a path in the player's data, as
  // in "player.teams".
  const Case cases[] = {
      {kHeroNotOwned, kHeroEvolutionUp, R"({"heroId": "H049"})"},
      {kBadRequest, kHeroEvolutionUp, R"({})"},
      {kNotEnough, kHeroStarUp, R"({"heroId": "H002"})"},
      {kConditionMissing, kHeroEvolutionUp, R"({"heroId": "H002"})"},
      {kBadRequest, kUseCommonExpItems, R"({"heroId": "H002", "items": [{"itemId": "IM_CocoaExp", "amount": -5}]})"},
      {kBadRequest, kUseCommonExpItems, R"({"heroId": "H002", "items": [{"itemId": "IR_Diamond", "amount": 1}]})"},
      {kNotEnough, kSellItem, R"({"itemId": "IM_CocoaExp", "amount": 3})"},
      {kBadRequest, kSellItem, R"({"itemId": "IM_CocoaExp", "amount": 0.5})"},
      {kNotForSale, kSellItem, R"({"itemId": "IR_Diamond", "amount": 5})"},
      {kBadRequest, kUseItem, R"({"itemId": "nothing", "amount": 1})"},
      {kNotEnough, kComposeHero, R"({"itemId": "IM_FH007"})"},
      {kLocked, kHeroSkillUp, R"({"heroId": "H014", "slotId": "Passive1"})"},
      {kBadRequest, kEmbattle, R"({"teamId": "MAIN", "team": {"waves": [{"1": "H049"}], "sub": {}}})"},
      {kBadRequest, kEmbattle, R"({"teamId": "MAIN", "team": {"waves": [{"1": "H002", "2": "H002"}], "sub": {}}})"},
      {kBadRequest, kEmbattle, R"({"teamId": "a.b", "team": {"waves": [{"1": "H002"}], "sub": {}}})"},
      {kConditionMissing, kOpenRecruitBox, R"({"times": 5})"},
      {kNoTimesLeft, kFreeRecruit, R"({"poolId": "HeroDiamondTen"})"},
      {kLocked, kPotentialStart, R"({"heroId": "H002", "index": 1})"},
      {kLocked, kUnLockHeritage, R"({"hallId": "Hall001"})"},
      {kLocked, kHeroExpReborn, R"({"heroId": "H002"})"},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(code(c.opcode, c.params), c.expected) << c.opcode << " " << c.params;
    EXPECT_EQ(player().tree(), before) << c.opcode << " " << c.params;
  }
}

// The request carries 5001 empty waves, which is about 20,000 characters of JSON. The limit of
// 2000 applies to all saved teams together, so the test holds however the server shortens the
// list.
TEST_F(DevelopServer, ASavedTeamStaysSmallWhateverIsSent) {
  std::string waves = "{}";
  for (int i = 0; i < 5000; ++i) waves += ", {}";
  ask(kEmbattle, json(R"({"teamId": "ARENA", "team": {"waves": [)" + waves + R"(], "sub": {}}})"));
  EXPECT_LT(writeJson(player().at("player.teams")).size(), 2000u);
}

// Covers two side effects of receiving things: experience that turns into levels with stamina, and
// a hero that the player already owns.
TEST_F(DevelopServer, LevelUpsBringStaminaAndASecondHeroBecomesPieces) {
  ask(kAutoEmbattle, R"({"teamId": "MAIN"})");
  // The 17 points pay for two levels of 6 each and leave 5. Two level-ups bring 12 stamina each,
  // so 160 becomes 184.
  grant("IR_Exp", 6 + 6 + 5);
  EXPECT_EQ(player().at("player.level").integer(), 3);
  EXPECT_EQ(player().at("player.exp").integer(), 5);
  EXPECT_EQ(held("IR_Power"), 160 + 2 * 12);
  // Both copies of H007 are given in one call, so the second must already see the hero that the
  // first has added. It becomes 20 pieces, and its entry in the result still names the hero in
  // heroId, which tells the client whom the pieces came from.
  Value given;
  change("1_1", [&](PlayerData& data) {
    given = give(
        data,
        parseJson(R"([{"type": 3, "code": "H007", "amount": 1}, {"type": 3, "code": "H007", "amount": 1}])").value);
  });
  EXPECT_TRUE(world().get<HeroList>().hasHero("H007"));
  EXPECT_EQ(given.at(1)["heroId"].text(), "H007");
  EXPECT_EQ(held("IM_FH007"), 20);
}

// One point of stamina comes back every 180 seconds, up to a limit. The test follows the remainder
// of an unfinished interval through spending, and then the behaviour at the limit.
TEST_F(DevelopServer, StaminaComesBackOverTime) {
  ask(kAutoEmbattle, R"({"teamId": "MAIN"})");
  change("1_1", [](PlayerData& data) { spend(data, {{"IR_Power", 100}}); });
  EXPECT_EQ(held("IR_Power"), 60);
  // 1900 seconds are ten full intervals and 100 seconds over, so 60 becomes 70 and the 100 seconds
  // must be kept.
  clock.advance(180 * 10 + 100);
  EXPECT_EQ(held("IR_Power"), 70);
  // Spending brings 70 down to 60 but must not restart the interval. The 100 seconds left over and
  // the next 80 make up the 180 for one more point.
  change("1_1", [](PlayerData& data) { spend(data, {{"IR_Power", 10}}); });
  clock.advance(80);
  EXPECT_EQ(held("IR_Power"), 61) << "the time already waited counts";
  clock.advance(180 * 1000);
  EXPECT_EQ(held("IR_Power"), 180) << "up to the limit of the level";
  // The store is already full during this second wait. If that time were credited later, the
  // level-up would bring more than its own 12 points.
  clock.advance(180 * 1000);
  grant("IR_Exp", 6);
  EXPECT_EQ(held("IR_Power"), 180 + 12) << "a full store has saved up nothing for the next level";
}

// A recovery time that lies in the future must not stop the refill for good. The first 1800
// seconds bring nothing, then writeRecovery sets the time right and the next 1800 seconds bring
// 1800 / 180 = 10 points. The result is 70 and not 80, so the time before the correction isn't
// paid afterwards.
TEST_F(DevelopServer, StaminaComesBackAlthoughTheClockWasTurnedBack) {
  ask(kAutoEmbattle, R"({"teamId": "MAIN"})");
  change("1_1", [](PlayerData& data) {
    spend(data, {{"IR_Power", 100}});
    // Data of a player whose clock was a year ahead.
    data.add("player.bag.IR_Power.time", 365.0 * 86400 * 1000);
  });
  clock.advance(1800);
  EXPECT_EQ(held("IR_Power"), 60);
  change("1_1", writeRecovery);
  clock.advance(1800);
  EXPECT_EQ(held("IR_Power"), 70);
}

// The daily limit counts the foods and not the requests. 11 at once are too many, and so are 3
// after 8, because they add up to 11 as well. The one purchase that succeeds costs 8 * 20 = 160
// diamonds.
TEST_F(DevelopServer, SellsOnlyRareFoodsAndOnlySoManyADay) {
  winCampaign();
  grant("IR_Diamond", 1000);
  const std::int64_t diamonds = held("IR_Diamond");
  EXPECT_EQ(code(kBuyRareFood, R"({"itemId": "IM_Food01", "amount": 1})"), kBadRequest);
  EXPECT_EQ(code(kBuyRareFood, R"({"itemId": "IM_Food03", "amount": 11})"), kNoTimesLeft);
  EXPECT_EQ(code(kBuyRareFood, R"({"itemId": "IM_Food03", "amount": 8})"), 0);
  EXPECT_EQ(held("IM_Food03"), 8);
  EXPECT_EQ(held("IR_Diamond"), diamonds - 8 * 20);
  EXPECT_EQ(code(kBuyRareFood, R"({"itemId": "IM_Food03", "amount": 3})"), kNoTimesLeft);
}

// The cooldown is set to 60 for this test, and the wait of 61 seconds just outlasts it. The
// refused use must not take the item: of the two granted after the first use, one is left after
// the last.
TEST_F(DevelopServer, SomeItemsHaveToCoolDownBetweenTwoUses) {
  constexpr const char* kUse = R"({"itemId": "IM_Power20"})";
  const ChangedFields slow("Item", "IM_Power20", "CD", 60);
  change("1_1", [](PlayerData& data) { spend(data, {{"IR_Power", 150}}); });
  grant("IM_Power20", 1);
  EXPECT_EQ(code(kUseItem, kUse), 0);
  grant("IM_Power20", 2);
  EXPECT_EQ(code(kUseItem, kUse), kCoolingDown);
  EXPECT_NEAR(world().get<Bag>().secondsToUse("IM_Power20"), 60, 1);
  clock.advance(61);
  EXPECT_EQ(code(kUseItem, kUse), 0);
  EXPECT_EQ(held("IM_Power20"), 1);
}

// Follows recruiting from the locked pool through the free draw and six paid draws of ten to the
// weekly box. The 60 tickets must be used up exactly, ten for each paid draw.
TEST_F(DevelopServer, RecruitingIsFreeOnceAndKeepsItsGuarantee) {
  EXPECT_EQ(code(kFreeRecruit, R"({"poolId": "HeroDiamondOnce"})"), kLocked) << "the third point opens it";
  winCampaign();
  EXPECT_EQ(ask(kFreeRecruit, R"({"poolId": "HeroDiamondOnce"})")["data"]["rewards"].at(0)["code"].text(), "H009");
  EXPECT_EQ(code(kFreeRecruit, R"({"poolId": "HeroDiamondOnce"})"), kNoTimesLeft);
  grant("IM_DiamondDraw", 60);
  int rare = 0;
  for (int i = 0; i < 6; ++i) {
    const Value answer = ask(kRecruit, R"({"poolId": "HeroDiamondTen"})");
    for (const Value& reward : answer["data"]["rewards"].items()) {
      // A reward of type 3 is the hero itself, with its id in code. A hero that was already owned
      // arrives as pieces, with its id in heroId. Both count towards the guarantee, and rewards
      // without a hero leave the string empty and are skipped.
      const std::string hero = reward["type"].integer() == 3 ? reward["code"].text() : reward["heroId"].text();
      if (!hero.empty() && testConfig().getDataByNameIdAndKey("HeroBase", hero, "Rarity").integer() >= 13) ++rare;
    }
  }
  EXPECT_GE(rare, 6) << "one in ten at least";
  EXPECT_EQ(held("IM_DiamondDraw"), 0);
  // The paid draws make up the 60 that this box asks for, so it opens once. A week later the same
  // request fails for a different reason: the count has started again, and the box isn't merely
  // marked as opened.
  EXPECT_EQ(code(kOpenRecruitBox, R"({"times": 60})"), 0);
  EXPECT_EQ(code(kOpenRecruitBox, R"({"times": 60})"), kAlreadyDone);
  clock.advance(7 * 86400);
  ask(kRequestPlayerInfo);
  EXPECT_EQ(code(kOpenRecruitBox, R"({"times": 60})"), kConditionMissing) << "another week has boxes of its own";
}

// A player who has everything sends each remaining request once. Each has to take its price and change the right data.
TEST_F(DevelopServer, EveryRequestDoesWhatItSays) {
  winCampaign();
  // Writes heroes, equipment and signets straight into the data, because growing them by requests
  // would take many steps. The signets need known ids: piece 2 is placed and raised later, and
  // pieces 1 and 3 are its price.
  change("1_1", [](PlayerData& data) {
    for (const char* hero : {"H002", "H012", "H015", "H028"}) {
      data.set(heroPath(hero), parseJson(R"({"level": 80, "quality": 50, "star": 6})").value);
      for (const char* piece : {"_E1", "_E2"})
        data.set(heroPath(hero, "equips." + (hero + std::string(piece))),
                 parseJson(R"({"level": 32, "star": 8})").value);
    }
    data.set("player.level", 80);
    data.set("player.develop.signetInfo.signets", parseJson(R"({"1": {"id": "Signet1_1", "level": 1, "lock": 1},
        "2": {"id": "Signet2_1", "level": 3, "lock": 1}, "3": {"id": "Signet1_2", "level": 1, "lock": 1}})")
                                                      .value);
    for (const std::string& id : data.world().config().getKeysOfTable("Item"))
      if (id.starts_with("IM_")) give(data, Amounts{{id, 5000}});
    for (const char* id : {"IR_Gold", "IR_Diamond", "IR_Stone"}) give(data, Amounts{{id, 500'000'000}});
  });
  struct Step {
    int opcode;
    const char* params;
    // The path in the player's data that must change.
    const char* path;
  };
  // The order is part of the test. Soul 1001 is gained, raised, worn by H002, moved to H012 and
  // taken off before kHeroSoulCompare spends it together with 1006. A refining comes before its
  // saving, and a sect upgrade before the end of its waiting time. The resets of H012 come late,
  // because they take back levels, stars and quality.
  const Step steps[] = {
      {kBuySkillPoint, "{}", "timeRecord.BuySkillPoint"},
      {kHeroSkillQuickLvUp, R"({"heroId": "H002", "upTimes": 5})", "develop.heroes.H002.skills"},
      {kUpInnerAttributePoint, R"({"heroId": "H002", "index": 1})", "develop.heroes.H002.innerAttr"},
      {kDebrisChange, R"({"itemId": "IM_FH002", "amount": 3})", "bag.IM_FAll11"},
      {kStarUpLock, R"({"items": ["IM_FAll11"]})", "develop.starUpLock"},
      {kGetHeroSoul, R"({"soulId": "1001"})", "develop.souls.1001"},
      {kUpHeroSoul, R"({"soulId": "1001"})", "develop.souls.1001.level"},
      {kPutHeroSoul, R"({"heroId": "H002", "slotId": "H002_SS2", "soulId": "1001"})", "develop.heroes.H002.souls"},
      {kDownAndPutHeroSoul,
       R"({"fromHeroId": "H002", "fromSlotId": "H002_SS2", "heroId": "H012", "slotId": "H012_SS3", "soulId": "1001"})",
       "develop.heroes.H012.souls"},
      {kDownHeroSoul, R"({"heroId": "H012", "slotId": "H012_SS3", "soulId": "1001"})", "develop.heroes.H012.souls"},
      {kAwakenHeroSoulSlot, R"({"heroId": "H012", "slotId": "H012_SS1"})", "develop.souls.H012_Soul"},
      {kSoulUpByDiamond, R"({"heroId": "H012", "slotId": "H012_SS1"})", "develop.souls.H012_Soul.level"},
      {kSoulCostRebirth, R"({"soulId": "H012_Soul"})", "develop.souls.H012_Soul.level"},
      {kGetHeroSoul, R"({"soulId": "1006"})", "develop.souls"},
      {kHeroSoulCompare,
       R"({"soulId": "1101", "costList": {"Item1": ["1006"], "Item2": ["1001", "IM_FSoul1002", "IM_FSoul1003"]}})",
       "develop.souls.1101"},
      {kDecombineSoulItem, R"({"itemId": "IM_FSoul1101", "amount": 2})", "bag.IM_SoulCrystal"},
      {kAwakenEquip, R"({"heroId": "H002", "equipId": "H002_E1"})", "develop.heroes.H002.equips.H002_E1.evolve"},
      {kRelationLvlUp, R"({"heroId": "H002", "relationId": "H002_R1"})", "develop.heroes.H002.equips.H002_E2.evolve"},
      {kUpEquipQualityByDiamond, R"({"heroId": "H015", "equipId": "H015_E1"})",
       "develop.heroes.H015.equips.H015_E1.quality"},
      {kEquipRefine, R"({"heroId": "H002", "equipId": "H002_E1", "special": true, "locks": ["HER_E1_R_2"]})",
       "develop.heroes.H002.equips.H002_E1.equipRefineInfo"},
      {kEquipRefineSave, R"({"heroId": "H002", "equipId": "H002_E1"})",
       "develop.heroes.H002.equips.H002_E1.equipRefineInfo"},
      {kEquipRefineUpLimit, R"({"heroId": "H002", "equipId": "H002_E1"})",
       "develop.heroes.H002.equips.H002_E1.equipRefineInfo"},
      {kEquipRefineUpLimitSave, R"({"heroId": "H002", "equipId": "H002_E1"})",
       "develop.heroes.H002.equips.H002_E1.equipRefineInfo"},
      {kPotentialStart, R"({"heroId": "H002", "index": 1})", "develop.heroes.H002.potentials.1"},
      {kPotentialUp, R"({"heroId": "H002", "index": 1})", "develop.heroes.H002.potentials.1.lv"},
      {kUnLockHeritage, R"({"hallId": "Hall001"})", "develop.inheritanceMuseumData"},
      {kUpSectCatalog, R"({"sectId": "Sect_3"})", "develop.sectInfo"},
      {kEndSectCd, R"({"id": "Sect_3"})", "develop.sectInfo.cdQueue"},
      {kUpSectPosture, R"({"postureId": "Sect_3_P1"})", "develop.sectInfo"},
      {kPutSignet, R"({"signetId": "SectSignet_1", "index": 1, "pieceId": "2"})", "develop.signetInfo.signetForms"},
      {kUpSignet, R"({"pieceId": "2", "cost": ["1", "3"]})", "develop.signetInfo.signets"},
      {kUseItem, R"({"itemId": "IM_Power20", "amount": 3})", "bag.IR_Power"},
      {kUseItem, R"({"itemId": "IM_BoxNew", "amount": 2})", "bag.IR_Gold"},
      {kUseItem, R"({"itemId": "IM_BoxSnippetR", "amount": 1, "index": 2})", "bag.IM_FH011"},
      {kSellItem, R"({"itemId": "IM_Cocoa2", "amount": 10})", "bag.IR_Gold"},
      {kComposeItem, R"({"itemId": "IM_FH002_E3", "amount": 2})", "bag.IM_H002_E3"},
      {kComposeHero, R"({"itemId": "IM_FH224"})", "develop.heroes.H224"},
      {kBuyEnergy, "{}", "bag.IR_Power"},
      {kBuyGold, R"({"times": 2})", "bag.IR_Gold"},
      {kBuyEatItem, R"({"itemId": "IM_Cocoa2", "amount": 7})", "bag.IM_Cocoa2"},
      {kChangeSuperDebris, R"({"amount": 4})", "bag.IM_FAll14"},
      {kHeroSkillReborn, R"({"heroId": "H002"})", "develop.heroes.H002.skills"},
      {kEquipStarReborn, R"({"heroId": "H012", "equipType": 2})", "develop.heroes.H012.equips.H012_E2.star"},
      {kEquipQualityReborn, R"({"heroId": "H012"})", "develop.heroes.H012.equips.H012_E2.level"},
      {kHeroQualityReborn, R"({"heroId": "H012"})", "develop.heroes.H012.quality"},
      {kHeroExpReborn, R"({"heroId": "H012"})", "develop.heroes.H012.level"},
      {kChangePlayerName, R"({"nickname": "TarvikII"})", "nickname"},
      {kChangePlayerSlogan, R"({"slogan": "Ticket first."})", "slogan"},
      {kEmbattle, R"({"teamId": "ARENA", "team": {"waves": [{"1": "H012", "4": "H002"}], "sub": {}}})", "teams.ARENA"},
  };
  // The old value is read anew for each step, since several steps change the same path. A refused
  // request ends the test at once, because later steps may need its result, while an unchanged
  // path is only noted and the loop goes on. A path may not exist before its step, as for a hero
  // that is composed here.
  for (const Step& step : steps) {
    const Value before = player().at(kPlayer + step.path);
    ASSERT_EQ(code(step.opcode, step.params), 0) << step.opcode << " " << step.params;
    EXPECT_FALSE(player().at(kPlayer + step.path) == before) << step.opcode << " leaves " << step.path << " as it was";
  }
  // H012 began at level 80, so level 1 shows that its reset went all the way down and that no
  // later step raised it again.
  EXPECT_EQ(hero("H012").getLevel(), 1);
  // The slogan holds a character that reverses the writing direction, an escaped line break and a
  // web address. The first disappears, the break becomes a space, and the 13 characters of the
  // address become 13 asterisks.
  ASSERT_EQ(code(kChangePlayerSlogan, "{\"slogan\": \"\u202E Buy it at\\nwww.elsewhere\"}"), 0);
  EXPECT_EQ(player().at("player.slogan").text(), "Buy it at *************") << "everybody reads it";
  EXPECT_EQ(ask(kChangePlayerName, R"({"nickname": "a<b>"})")["data"]["errorCode"].text(), "Name_Bad");
  // Bob asks for the name that Ann received in the steps above. Refused names are reported in
  // errorCode inside the data of the answer.
  winCampaign(kBob);
  EXPECT_EQ(ask(kChangePlayerName, R"({"nickname": "TarvikII"})", "2_1")["data"]["errorCode"].text(), "Name_Taken");
}

// Bob's H002 has level 30 and Ann's has 20, so he is first and she is second. Their H014 are left
// alike, and both get rank 1, so equal heroes share a place.
TEST_F(DevelopServer, PlayersAreRankedAndShareTheirHeroes) {
  for (const std::string who : {kAnn, kBob})
    change(who, [&](PlayerData& data) {
      data.set(heroPath("H002"), Value::map({{"level", who == kAnn ? 20 : 30}, {"star", 3}}));
      data.set(heroPath("H002", "equips.H002_E2.evolve"), 2);
    });
  EXPECT_EQ(ask(kHeroesRank, "{}", kBob)["data"]["ranks"], json(R"({"H002": 1, "H014": 1})"));
  EXPECT_EQ(ask(kHeroesRank)["data"]["ranks"], json(R"({"H002": 2, "H014": 1})"));

  // Ann's answer is passed on unchanged as Bob's request, so it must hold everything needed to
  // find her hero. Level 20 proves that he sees hers and not his own, which has level 30.
  const Value share = ask(kShareHeroRelation, R"({"heroId": "H002"})")["data"];
  const Value shown = ask(kFindHeroRelationShare, share, kBob)["data"]["viewData"];
  EXPECT_EQ(shown["hero"]["level"].integer(), 20);
  EXPECT_EQ(shown["relations"].size(), hero("H002").getRelationList().size());
  // The equipment at position 2 was given evolve 2, and this is the level of the relation that
  // belongs to it. The other relations must be listed too, with level 0 and still locked.
  for (const Value& relation : shown["relations"].items()) {
    const bool awakened = relation["id"].view() == hero("H002").getEquipByPos(2)->getRelationId();
    EXPECT_EQ(relation["level"].integer(), awakened ? 2 : 0);
    EXPECT_EQ(relation["lock"].integer(), awakened ? 0 : 1);
  }
}

// The status of the goal goes from 0 through 1, when it is reached, to 2, when the reward has been
// taken from the letter. The lambdas send a new request on each call, so they show the current
// state.
TEST_F(DevelopServer, AHallThatReachesItsGoalPaysOnceByMail) {
  const auto goal = [this] { return ask(kGetHeritageTask)["data"]["tasks"].at(0); };
  const auto letters = [this] { return ask(protocol::mailbox::kAllMails)["data"]["mails"].size(); };
  EXPECT_EQ(goal()["status"].integer(), 0);
  EXPECT_FALSE(goal()["unlocked"].boolean());
  const std::size_t before = letters();
  change(kAnn, [](PlayerData& data) {
    data.set(kDevelop + "inheritanceMuseumData.Hall001", json(R"({"status": 2, "slots": {
        "Hall001_S1": {"heroId": "Heritage_H002"}, "Hall001_S2": {"heroId": "Heritage_H008"},
        "Hall001_S3": {"heroId": "Heritage_H011"}, "Hall001_S4": {"heroId": "Heritage_H023"}}})"));
  });
  // The goal is requested twice before the letters are counted, and there must still be just one
  // more. The clock stands still in between, so the end time can be compared exactly with a week
  // from now.
  EXPECT_EQ(goal()["status"].integer(), 1);
  EXPECT_EQ(goal()["endTime"].integer(), world().serverMillis() + 7 * 86'400'000);
  EXPECT_EQ(letters(), before + 1);
  const Value letter = ask(protocol::mailbox::kAllMails)["data"]["mails"].at(0)["id"];
  ASSERT_EQ(code(protocol::mailbox::kMailRewards, Value::map({{"mailId", letter}})), 0);
  EXPECT_EQ(goal()["status"].integer(), 2) << "nothing waits there any more";
}

// Starts a server on a database file, lets two players grow, and starts again on the same file.
// The file is removed beforehand, because players left by an interrupted run would change the
// numbers.
TEST_F(DevelopServer, ARestartLosesNothing) {
  const std::string file = testing::TempDir() + "qel-develop-test.db";
  removeDatabase(file);
  start(file);
  std::map<std::string, std::pair<Value, double>> before;
  for (const std::string who : {"1_1", "2_1"}) {
    winCampaign(who);
    // The experience is the one thing in which the two players differ, and it makes their heroes
    // end up with different combat values.
    grant("IR_Exp", who == "1_1" ? 900 : 300, who);
    grant("IM_Cocoa3", 5, who);
    EXPECT_EQ(code(kUseCommonExpItems, R"({"heroId": "H002", "items": [{"itemId": "IM_Cocoa3", "amount": 4}]})", who),
              0);
    EXPECT_EQ(code(kUpEquipLevel, R"({"heroId": "H002", "equipId": "H002_E2"})", who), 0);
    before[who] = {player(who).tree(), hero("H002", who).getCombat()};
  }
  // Without this difference, a restart that mixed up the two players could go unnoticed in the
  // comparison of combat values below.
  EXPECT_NE(before["1_1"].second, before["2_1"].second);
  start(file);
  for (const auto& [who, was] : before) {
    EXPECT_EQ(player(who).tree()["player"]["develop"], was.first["player"]["develop"]);
    EXPECT_EQ(hero("H002", who).getCombat(), was.second);
  }
  // The server has to be gone before its database file is removed, since it works on that file
  // while it lives.
  server.reset();
  removeDatabase(file);
}

}  // namespace
}  // namespace qel
