// What members do together: the Giant, the Trunk, training and the Derby. Nothing is lost, and nobody is paid twice.
#include "TestClubs.h"
#include "legs/TimeUtil.h"
#include "protocol/activity.h"
#include "protocol/chat.h"
#include "protocol/develop.h"
#include "protocol/mailbox.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/gameplay/club/model/ClubArena.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/Reborn.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;

class ClubLife : public TestClubs {
 protected:
  ClubLife() {
    for (const char* who : {kAnn, kBob, kCat})
      change(who, [](PlayerData& data) {
        data.set("player.level", 60);
        for (const char* id : {"H002", "H007", "H012", "H014"})
          data.set(codes::heroPath(id), json(R"({"level": 60, "quality": 40, "star": 4})"));
        data.set("player.teams.CLUB_BOSS", json(R"({"waves": [{"1": "H002", "2": "H012", "3": "H014"}], "sub": {}})"));
      });
    for (const char* who : {kAnn, kBob, kCat})  // as strong as these heroes
      change(who, [](PlayerData& data) {
        data.set("player.topHeroesCombat", CombatSystem(data.world()).topHeroesCombat());
      });
    club = found();
    join(club, kBob);
    server->game().poll();
    edit([](Club& club) {
      club.techs = json(R"({"ClubTech_House": {"points": {"Club_Contribute_1": {"level": 3}}}})");
    });
  }
  template <class Change>
  void edit(Change what) {
    change(kAnn, [&](PlayerData&) {
      Club now = *clubs().read(club);
      what(now);
      clubs().keep(now);
    });
  }
  bool hasNews(std::string_view key) {
    return std::ranges::any_of(clubs().read(club)->log, [key](const ClubLine& line) { return line.key == key; });
  }
  Value letters(const std::string& who) { return ask(protocol::mailbox::kAllMails, "{}", who)["data"]["mails"]; }
  int lettersOf(const char* mail, const std::string& who = kAnn) {
    int count = 0;
    const Value all = letters(who);
    for (const Value& letter : all.items()) count += letter["mail"].view() == mail;
    return count;
  }

  // --- the Giant
  Value giant(const std::string& who = kAnn) { return ask(kBossEnter, "{}", who)["data"]; }
  Value hit(const std::string& who = kAnn) {
    change(who, [](PlayerData& data) { data.set("player.playerClub.clubBossInfo.fought.CB01", true); });
    return ask(kQuickFight, R"({"pointId": "CB01"})", who);
  }
  /// The player has left the fight at once.
  Value leave(const Value& fight, const std::string& who) {
    const Value inputs = writeFields(std::vector<RecordedInput>{{1, {who, "Leave"}}});
    return ask(kEndFight,
               Value::map({{"battle", fight["logicSeed"]},
                           {"pointId", "CB01"},
                           {"resultData", Value::map({{"result", kBattleSideB}, {"opData", inputs}})}}),
               who);
  }
  std::string club;
};

TEST_F(ClubLife, AllHitTheSameGiant) {
  EXPECT_EQ(giant()["currPoint"]["id"].text(), "CB01");
  EXPECT_EQ(giant()["currPoint"]["hpPct"].integer(), 10000);
  const Value blow = hit()["data"];
  EXPECT_EQ(blow["fights"].integer(), 2) << "all of today";
  EXPECT_GT(blow["damage"].integer(), 0);
  EXPECT_EQ(hit()["resCode"].integer(), codes::kNoTimesLeft);
  EXPECT_EQ(clubs().read(club)->week[ClubDeed::kFight][kAnn], 2) << "both count for the club's week";

  const Value seen = giant(kBob);
  EXPECT_EQ(seen["currPoint"]["hpPct"], blow["hpPct"]);
  EXPECT_LT(seen["currPoint"]["hpPct"].integer(), 10000);
  const Value rank = ask(kDamageRank, R"({"pointId": "CB01", "start": 1, "end": 20})", kBob)["data"]["lb"];
  EXPECT_EQ(rank.at(0)["rid"].text(), kAnn);
  EXPECT_EQ(rank.at(0)["dps"], blow["damage"]);
}

TEST_F(ClubLife, HeFallsOnceAndPaysEverybodyWhoWasThere) {
  giant();
  const Value late = ask(kBeginFight, R"({"pointId": "CB01"})", kBob);
  ASSERT_EQ(late["resCode"].integer(), 0);
  edit([](Club& club) { club.giant.hp = 1; });
  EXPECT_TRUE(hit()["data"]["last"].present());
  EXPECT_EQ(giant()["currPoint"]["id"].text(), "CB02");
  EXPECT_TRUE(hasNews("Club_News_RaceWon")) << "the others need two days at least";

  // The town has all that it needs to talk of it, whoever struck last.
  const auto& news = server->game().get<Neighbours>().news();
  const auto told = std::ranges::find(news, "ThanksGiant", &Neighbours::News::occasion);
  ASSERT_NE(told, news.end());
  for (const Value& fact : testConfig().getDataByNameIdAndKey("ChatOccasion", "Giant", "Facts").items())
    EXPECT_TRUE(told->facts.contains(fact.view())) << fact.text();

  // Bob fights on, but somebody was faster: his try comes back.
  EXPECT_TRUE(leave(late["data"], kBob)["data"]["killedByOther"].present());
  EXPECT_EQ(giant(kBob)["challengeTimes"]["value"].integer(), 2);

  join(club, kCat);
  EXPECT_FALSE(ask(kTakeAllRewards, "{}", kCat)["data"].has("reward")) << "he fell before she came";
  EXPECT_FALSE(ask(kTakeAllRewards, "{}", kBob)["data"]["reward"].empty());
  EXPECT_FALSE(ask(kTakeAllRewards, "{}", kBob)["data"].has("reward"));
  // Ann has not looked: what is hers goes with her.
  ask(kQuitClub);
  EXPECT_EQ(lettersOf("Mail_ClubBoss"), 1);
  join(club, kAnn);
  EXPECT_FALSE(ask(kTakeAllRewards)["data"].has("reward"));
}

TEST_F(ClubLife, NobodyCollectsFromClubToClub) {
  giant();
  edit([](Club& club) { club.giant.hp = club.giant.hpMax / 10; });
  join(club, kCat);
  EXPECT_FALSE(ask(kTakeAllRewards, "{}", kCat)["data"].has("reward")) << "others did that";
  EXPECT_TRUE(ask(kTakeAllRewards, "{}", kBob)["data"].has("reward"));
}

TEST_F(ClubLife, AFightThatNobodyEndsGoesOnByItself) {
  giant();
  const Value fight = ask(kBeginFight, R"({"pointId": "CB01"})")["data"];
  clock.advance(40 * 60);
  server->game().poll();
  EXPECT_LT(giant()["currPoint"]["hpPct"].integer(), 10000);
  const Value late = Value::map({{"battle", fight["logicSeed"]}, {"pointId", "CB01"}, {"resultData", Value::map()}});
  EXPECT_EQ(ask(kEndFight, late)["data"]["battleExpired"].integer(-1), 0);
  EXPECT_EQ(giant()["challengeTimes"]["value"].integer(), 1);
}

TEST_F(ClubLife, WhoeverWasInterruptedGetsTheSameFightAgain) {
  const auto tries = [this] { return giant()["challengeTimes"]["value"].integer(); };
  const auto begin = [this] { return ask(kBeginFight, R"({"pointId": "CB01"})"); };
  giant();
  for (int left = 1; left >= 0; --left) {
    const Value fight = begin()["data"];
    EXPECT_EQ(tries(), left + 1);
    EXPECT_FALSE(fight["comboArt"].empty()) << "the chain of the day";
    EXPECT_EQ(begin()["data"], fight);
    constexpr const char* kDanced = "eventpoints.comboEarned";
    change(kAnn, [](PlayerData& data) { data.secret(kDanced) = true; });
    EXPECT_EQ(leave(fight, kAnn)["resCode"].integer(), 0);
    EXPECT_FALSE(std::as_const(player()).secret(kDanced).boolean()) << "not in this fight";
    EXPECT_EQ(tries(), left);
  }
  EXPECT_EQ(begin()["resCode"].integer(), codes::kNoTimesLeft);
  pass(1);
  ASSERT_EQ(begin()["resCode"].integer(), 0);
  EXPECT_EQ(hit()["data"]["fights"].integer(), 2) << "the open one, too";
  EXPECT_EQ(tries(), 0);
}

TEST_F(ClubLife, AFightLeftForAFallenGiantCostsNoTry) {
  giant();
  ASSERT_EQ(code(kBeginFight, R"({"pointId": "CB01"})", kBob), 0);
  edit([](Club& club) { club.giant.hp = 1; });
  hit();
  EXPECT_EQ(giant(kBob)["challengeTimes"]["value"].integer(), 1) << "he may still come back to it";
  clock.advance(40 * 60);
  server->game().poll();
  EXPECT_EQ(giant(kBob)["challengeTimes"]["value"].integer(), 2);
}

TEST_F(ClubLife, ANeighbourGivesTheLastBlowWhenNobodyComes) {
  giant();
  edit([](Club& club) {
    ASSERT_GT(club.giant.paper, 0);
    club.giant.since -= 4 * 86400;
    club.giant.hp = club.giant.hpMax / 100;
  });
  EXPECT_EQ(giant()["currPoint"]["id"].text(), "CB01") << "people may have it first";
  clock.advance(12 * 3600);
  EXPECT_EQ(giant()["currPoint"]["id"].text(), "CB01");
  clock.advance(5 * 3600);
  EXPECT_EQ(giant()["currPoint"]["id"].text(), "CB02");
  EXPECT_TRUE(hasNews("Club_News_RaceLost"));
}

TEST_F(ClubLife, TheGiantFallsThoughTheStrongestHasLeft) {
  const double combat = player().at("player.topHeroesCombat").number();
  change(kAnn, [&](PlayerData& data) { data.set("player.topHeroesCombat", combat * 10); });
  ASSERT_EQ(giant()["currPoint"]["id"].text(), "CB01");
  ASSERT_EQ(code(kQuitClub, "{}"), 0);
  pass(6, kBob);
  EXPECT_GT(giant(kBob)["currPoint"]["hpPct"].integer(), 5000) << "people may do their part";
  pass(1, kBob);
  const std::int64_t half = giant(kBob)["currPoint"]["hpPct"].integer();
  EXPECT_GT(half, 2000);
  EXPECT_LT(half, 5000);
  pass(1.1, kBob);
  EXPECT_EQ(giant(kBob)["currPoint"]["hpPct"].integer(), 200) << "the last blow is Bob's, if he comes";
  pass(0.8, kBob);
  EXPECT_EQ(giant(kBob)["currPoint"]["id"].text(), "CB02");
}

TEST_F(ClubLife, WhoComesNextFindsAGiantOfHisOwnSize) {
  giant();
  const double strong = clubs().read(club)->giant.hpMax;
  edit([](Club& club) { club.giant.hp = club.giant.hpMax / 10; });
  for (const char* who : {kAnn, kBob}) EXPECT_EQ(code(kQuitClub, "{}", who), 0);
  EXPECT_EQ(lettersOf("Mail_ClubBoss_Left"), 1) << "what was reached on the way";
  EXPECT_EQ(lettersOf("Mail_ClubBoss"), 0) << "he has not fallen";
  const double combat = player(kCat).at("player.topHeroesCombat").number();
  change(kCat, [&](PlayerData& data) { data.set("player.topHeroesCombat", combat / 10); });
  ASSERT_EQ(join(club, kCat), 0);
  EXPECT_EQ(giant(kCat)["currPoint"]["hpPct"].integer(), 10000);
  EXPECT_LT(clubs().read(club)->giant.hpMax, strong / 10);
}

TEST_F(ClubLife, ThereIsAlwaysSomebodyToClapFor) {
  giant();
  clock.advance(6 * 3600);
  const Value race = giant()["pkInfo"];
  const Value &own = race["selfPkInfo"]["topPlayers"], &rivals = race["rivalPkInfo"]["topPlayers"];
  EXPECT_EQ(own.size(), 3u) << "neighbours hit him, too";
  ASSERT_EQ(rivals.size(), 3u);
  const std::int64_t gold = held("IR_Gold");
  for (const Value& one : rivals.items()) EXPECT_EQ(code(kAddLike, Value::map({{"rid", one["rid"]}})), 0);
  EXPECT_EQ(held("IR_Gold"), gold + 6000);
}

TEST_F(ClubLife, NoClubRacesAgainstItself) {
  for (int number = 1; number <= 8; ++number) {
    const std::string own = "n" + std::to_string(number) + "_1";
    ASSERT_EQ(join(own, kCat), 0);
    change(kCat, [&](PlayerData& data) {
      data.set("player.playerClub.joinedClubCount", 1);
      Club grown = *clubs().read(own);
      grown.techs = json(R"({"ClubTech_House": {"points": {"Club_Contribute_1": {"level": 3}}}})");
      clubs().keep(grown);
    });
    const Value race = giant(kCat)["pkInfo"];
    ASSERT_EQ(race["selfPkInfo"]["clubId"].text(), own);
    EXPECT_NE(race["rivalPkInfo"]["clubId"].text(), own);
    EXPECT_FALSE(race["rivalPkInfo"]["clubName"].text().empty());
    ask(kQuitClub, "{}", kCat);
  }
}

TEST_F(ClubLife, OnlyWhoBeginsTogetherRaces) {
  const auto foundGrown = [this](const std::string& who, const char* name) {
    const std::string id = found(who, name);
    change(who, [&](PlayerData&) {
      Club grown = *clubs().read(id);
      grown.techs = clubs().read(club)->techs;
      clubs().keep(grown);
    });
    return id;
  };
  const std::string other = foundGrown(kCat, "The Dry Socks");
  giant(kCat);
  ASSERT_EQ(giant()["pkInfo"]["rivalPkInfo"]["clubId"].text(), other);
  hit(kCat);
  const Value theirs = giant(kCat)["currPoint"]["hpPct"];
  EXPECT_EQ(giant()["pkInfo"]["rivalPkInfo"]["hpPct"], theirs) << "each blow is told";

  pass(1);
  const std::string dan = person(4);
  change(dan, [](PlayerData& data) { data.set("player.level", 60); });
  foundGrown(dan, "The Late Buttons");
  EXPECT_TRUE(giant(dan)["pkInfo"]["rivalPkInfo"]["clubId"].text().starts_with("n")) << "the others are far ahead";
}

TEST_F(ClubLife, WhoIsSentHomeDuringAFightLosesNothingElse) {
  giant();
  const Value fight = ask(kBeginFight, R"({"pointId": "CB01"})", kBob)["data"];
  EXPECT_EQ(code(kKickOut, Value::map({{"rid", kBob}})), 0);
  EXPECT_EQ(leave(fight, kBob)["data"]["battleExpired"].integer(), 1);
  EXPECT_EQ(giant()["currPoint"]["hpPct"].integer(), 10000);
}

TEST_F(ClubLife, APackOpenedAgainKeepsItsBetterBeads) {
  const auto sum = [](const Value& pack) {
    std::int64_t sum = 0;
    for (const Value& gem : pack["gems"].items()) sum += gem.integer();
    return sum;
  };
  for (int pack = 0; pack < 5; ++pack) ASSERT_EQ(code(kOpenNewPack, "{}"), 0);
  EXPECT_EQ(code(kOpenNewPack, "{}"), codes::kNoTimesLeft);
  const Value before = player().at("player.playerClub.playerTVInfo.packs").at(1);
  const Value after = ask(kReopenPack, R"({"index": 2})")["data"];
  for (std::size_t i = 0; i < 5; ++i) EXPECT_GE(after["gems"].at(i).integer(), before["gems"].at(i).integer());
  EXPECT_GE(sum(after), sum(before));
  const std::int64_t prisms = held("IR_Diamond");
  EXPECT_EQ(code(kReopenPack, R"({"index": 2})"), 0);
  EXPECT_EQ(held("IR_Diamond"), prisms - 20) << "only the first one is free";

  const std::int64_t ribbons = held("IR_Club");
  EXPECT_EQ(code(kTolvekFinish, "{}"), 0);
  EXPECT_GT(held("IR_Club"), ribbons);
  EXPECT_EQ(code(kTolvekFinish, "{}"), codes::kAlreadyDone);
  EXPECT_EQ(code(kOpenNewPack, "{}"), codes::kNoTimesLeft);

  pass(1);
  EXPECT_EQ(lettersOf("Mail_TolVek"), 0);
  ASSERT_EQ(code(kOpenNewPack, "{}"), 0);
  pass(1);
  EXPECT_EQ(lettersOf("Mail_TolVek"), 1) << "what was forgotten";
}

TEST_F(ClubLife, HeroesLearnWhileTheirOwnersSleep) {
  const auto exp = [this] { return hero("H002").getLevel() * 1'000'000 + hero("H002").getExp(); };
  const auto before = exp();
  EXPECT_EQ(code(kChangeTrainTeam, R"({"spot": 1, "heroId": "H002"})"), 0);
  EXPECT_EQ(code(kChangeTrainTeam, R"({"spot": 2, "heroId": "H002"})"), codes::kAlreadyDone);
  EXPECT_EQ(code(kChangeTrainTeam, R"({"spot": 3, "heroId": "H012"})"), codes::kBadRequest) << "not bought";
  EXPECT_EQ(code(kBoostPlayer, Value::map({{"rid", kAnn}}), kBob), 0);
  EXPECT_EQ(code(kBoostPlayer, Value::map({{"rid", kAnn}}), kBob), codes::kAlreadyDone);
  EXPECT_EQ(ask(kTrainInfo)["data"]["training"]["spots"].at(0)["minutes"].integer(), 30) << "a cheer is half an hour";
  clock.advance(3600);
  EXPECT_GE(ask(kTrainInfo)["data"]["training"]["spots"].at(0)["minutes"].integer(), 90);
  EXPECT_EQ(code(kLeaveTrain, R"({"spot": 1})"), 0);
  const auto after = exp();
  EXPECT_GT(after, before);
  EXPECT_EQ(code(kLeaveTrain, R"({"spot": 1})"), codes::kBadRequest);
  EXPECT_EQ(exp(), after);
}

TEST_F(ClubLife, WhatHeroesHaveLearntComesBackFromAFreshSheet) {
  const auto level = [](int now) { return Value::map({{"level", now}, {"exp", 0}, {"expPool", 0}}); };
  winCampaign();
  change(kAnn, [&](PlayerData& data) { data.set(codes::heroPath("H002"), level(20)); });
  const HeroGrowth growth(world());
  const auto known = [&] {
    std::int64_t exp = hero("H002").getExp() + hero("H002").getExpPool();
    for (int each = 1; each < hero("H002").getLevel(); ++each) exp += growth.needExp(each);
    return exp;
  };
  const auto back = [&] {
    std::int64_t exp = 0;
    for (const Amount& cocoa : Reborn(world()).rewards(hero("H002"), HeroRebornType::kHeroExp))
      exp += cocoa.amount * world().config().getDataByNameIdAndKey("Item", cocoa.id, "Exp").integer();
    return exp;
  };
  grant("IM_Cocoa2", 1);
  const auto cup = R"({"heroId": "H002", "items": [{"itemId": "IM_Cocoa2", "amount": 1}]})";
  ASSERT_EQ(code(codes::kUseCommonExpItems, cup), 0);
  const std::int64_t before = known();
  for (int lesson = 0; lesson < 20; ++lesson) {  // each too short for a cup
    ASSERT_EQ(code(kChangeTrainTeam, R"({"spot": 1, "heroId": "H002"})"), 0);
    clock.advance(2000);
    ASSERT_EQ(code(kLeaveTrain, R"({"spot": 1})"), 0);
  }
  EXPECT_GT(known(), before + 200);
  EXPECT_NEAR(static_cast<double>(back()), static_cast<double>(known()), 50);
}

TEST_F(ClubLife, AWeekOfTheDerby) {
  clock.advance(90 * 86400);  // by then the town has clubs to fight with
  ask(kQuitClub), ask(kQuitClub, "{}", kBob);
  join(server->game().get<Neighbours>().roleId(1), kAnn);
  const auto& time = server->game().world().get<TimeUtil>();
  while (time.getWeek(time.now()) != 2) pass(1);
  const auto main = [this] { return readFields<ClubArena>(ask(kArenaMain)["data"]["main"]); };
  ClubArena arena = main();
  ASSERT_TRUE(arena.takesPart);
  ASSERT_EQ(arena.themes.size(), 3u);
  EXPECT_EQ(arena.clubs.size(), 8u);
  ASSERT_FALSE(arena.themes[0].matchRivals.empty());
  EXPECT_EQ(code(kArenaTakeBox, "{}"), codes::kAlreadyDone) << "who has not fought has earned nothing";

  for (int fight = 0; fight < 3; ++fight) {
    const ClubArenaThemeRecord theme = main().themes[0];
    const auto& rival = theme.matchRivals.back();
    const Value params = Value::map({{"themeId", theme.id}, {"rid", rival.rid}, {"place", rival.place}});
    ASSERT_EQ(code(kArenaFight, params), 0) << fight;
  }
  EXPECT_EQ(main().challengeTimes, 0);
  EXPECT_EQ(ask(kClubInfo)["data"]["today"]["derby"].integer(-1), 0);
  const Value reports = ask(kArenaReports)["data"]["reports"];
  ASSERT_EQ(reports.size(), 3u);
  winCampaign();  // for who may show things in the chat
  const Value shown = Value::map({{"reportId", reports.at(0)["reportId"]}, {"gameEnv", GameEnvType::kClubArena}});
  EXPECT_EQ(code(protocol::chat::kShare, Value::map({{"roomType", protocol::chat::ChatRoomType::kUnion},
                                                     {"type", static_cast<int>(protocol::chat::MessageType::kReport)},
                                                     {"object", shown}})),
            0);
  const std::string fought = main().themes[0].id;
  while (main().canTakeReward) ASSERT_EQ(code(kArenaTakeBox, "{}"), 0);

  clock.advance(5 * 86400), server->poll();  // Sunday
  EXPECT_EQ(code(protocol::mailbox::kUnreadMails, "{}"), 0);
  EXPECT_GT(player().at("player.playerClubArena.clubRank").integer(), 0) << "also for who comes back without a login";
  arena = main();
  EXPECT_EQ(arena.state, ClubArenaSeasonType::kEnded);
  EXPECT_EQ(code(kArenaBuyTimes, "{}"), codes::kConditionMissing) << "nobody can use it any more";
  EXPECT_EQ(lettersOf("Mail_ClubArena_Theme"), 3);
  const auto scores = [&] {
    std::vector<std::int64_t> scores;
    for (const ClubArena::Club& one : main().clubs) scores.push_back(one.score);
    return scores;
  };
  const std::vector<std::int64_t> decided = scores();
  for (int hour = 0; hour < 3; ++hour) clock.advance(3600), server->game().poll();
  EXPECT_EQ(scores(), decided) << "the prizes are given";
  pass(1);
  EXPECT_EQ(main().state, ClubArenaSeasonType::kFight);
  EXPECT_EQ(lettersOf("Mail_ClubArena_Season"), 1) << "the prize of the club's place waited in the box";
  EXPECT_EQ(code(kArenaTakeBox, "{}"), codes::kAlreadyDone);

  pass(7 * (static_cast<double>(testConfig().getKeysOfTable("ClubArenaSeason").size()) - 1));
  ASSERT_EQ(main().themes[0].id, fought);
  EXPECT_EQ(ask(kArenaReports)["data"]["reports"].size(), 0u) << "when the same themes come again, nobody has fought";
}

/// Once the week was one secret, and what people had taken stood with them.
TEST_F(ClubLife, ADerbyThatIsUnderWayIsReadAsItWasStored) {
  const std::string file = testing::TempDir() + "old-derby.db";
  std::remove(file.c_str());
  start(file);
  change(kAnn, [](PlayerData& ann) { ann.set("player.level", 60); });
  const std::string club = found();
  ask(kArenaMain);
  change(kAnn, [&](PlayerData& ann) {
    Server& game = server->game();
    game.secret("derby") = Value::map({{"week", std::as_const(game).secret("derbyWeek.now")["number"]},
                                       {"leagues", Value::map({{club, 3}})},
                                       {"people", Value::map({{kAnn, club}})}});
    game.secret("derbyWeek.now") = {};
    ann.set("player.playerClubArena.steps", 2);
    ann.secret("derbyWeek") = {};
    ann.secret("contest.derby.3.1") = Value::map({{"fights", 1}});
  });
  start(file);
  const auto fights = [this] { return std::as_const(player()).secret("contest.derby.3.1")["fights"].integer(); };
  pass(0);
  EXPECT_EQ(fights(), 1) << "of this week";
  EXPECT_TRUE(player().at("player.playerClubArena.steps").isNull()) << "they stand with the week now";
  const auto main = readFields<ClubArena>(ask(kArenaMain)["data"]["main"]);
  EXPECT_TRUE(main.takesPart);
  EXPECT_EQ(main.clubs.size(), 1u) << "in her league";
  EXPECT_EQ(main.stepsTaken, 2);
  pass(7);
  ask(kArenaMain);
  EXPECT_EQ(fights(), 0) << "of last week";
}

TEST_F(ClubLife, NoFightIsSoldToWhoHasNobodyToFight) {
  grant("IR_Diamond", 100);
  const std::int64_t prisms = held("IR_Diamond");
  EXPECT_EQ(code(kArenaBuyTimes, "{}"), codes::kBadRequest) << "the club is in no league";
  EXPECT_EQ(held("IR_Diamond"), prisms);
  EXPECT_TRUE(ask(kClubInfo)["data"]["today"]["derby"].isNull());
}

TEST_F(ClubLife, AClubJoinedOnSundayFightsOnMonday) {
  clock.advance(90 * 86400);
  const std::string id = server->game().get<Neighbours>().roleId(2);
  const auto isStrong = [&] {
    const auto clubs = this->clubs().strengths(5);
    return std::ranges::any_of(clubs, [&](const auto& one) { return one.second == id; });
  };
  ASSERT_TRUE(isStrong());
  ASSERT_EQ(join(id, kCat), 0);
  EXPECT_TRUE(isStrong()) << "though nobody has read it in the morning";
}

TEST_F(ClubLife, WhatAWeekHasBroughtIsForEverybody) {
  const std::string activity = "player.activities.activityMap.Act_ClubBonus";
  for (int day = 0; day < 15 && player().at(activity).isNull(); ++day) pass(1);
  ASSERT_FALSE(player().at(activity).isNull()) << "every other week";
  ask(kRequestPlayerInfo, "{}", kBob);
  const Value claim = json(R"({"activityId": "Act_ClubBonus", "param": {"doActivityType": 101,
                               "taskId": "ClubBonus_1"}})");
  edit([this](Club& club) {
    club.week = {{ClubDeed::kDonate, {{kAnn, 3}}}};
    for (int i = 1; i <= 14; ++i) club.week[ClubDeed::kDonate][server->game().get<Neighbours>().roleId(i)] = 4;
  });
  EXPECT_NE(code(protocol::activity::kDoActivity, claim), 0);
  EXPECT_EQ(player().at(activity + ".taskList.ClubBonus_1.contributions.0.times").integer(), 3)
      << "neighbours crowd nobody out";
  grant("IR_Gold", 3000, kBob);
  EXPECT_EQ(code(kDonate, R"({"techId": "ClubTech_House", "pointId": "Club_Contribute_1",
                              "donation": "ClubDonation_1"})",
                 kBob),
            0);
  for (const char* who : {kAnn, kBob}) {
    const std::int64_t ribbons = held("IR_Club", who);
    EXPECT_EQ(code(protocol::activity::kDoActivity, claim, who), 0);
    EXPECT_EQ(held("IR_Club", who), ribbons + 40);
    EXPECT_EQ(code(protocol::activity::kDoActivity, claim, who), codes::kAlreadyDone);
  }
  ask(kRequestPlayerInfo, "{}", kCat);
  EXPECT_EQ(player(kCat).at(activity + ".taskList.ClubBonus_1.taskValues.0.targetValue").integer(), 60)
      << "who is in none sees what a Club could do";
}

TEST_F(ClubLife, WhatAWeekHasBroughtWaitsForWhoIsLongAway) {
  const std::string activity = "player.activities.activityMap.Act_ClubBonus";
  for (int day = 0; day < 15 && player().at(activity).isNull(); ++day) pass(1);
  ask(kRequestPlayerInfo, "{}", kBob);
  ASSERT_FALSE(player(kBob).at(activity).isNull());
  edit([](Club& club) { club.week = {{ClubDeed::kDonate, {{kAnn, 60}}}}; });
  for (int week = 0; week < 5; ++week) pass(7);
  ask(kRequestPlayerInfo, "{}", kBob);
  const std::string posted = writeJson(player(kBob).secret("mails"));
  EXPECT_NE(posted.find("Act_ClubBonus"), std::string::npos) << posted;
}

}  // namespace
}  // namespace qel
