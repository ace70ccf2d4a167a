// Club bosses: all members fight the same one, and nobody gets a reward twice.
#include <gtest/gtest.h>

#include "ClubLife.h"
#include "common/Log.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/club/model/ClubBossRules.h"
#include "server/features/club/ClubBossHealth.h"
#include "server/features/club/ClubBossHost.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;

using ClubBossTest = ClubLife;

// A boss comes when a member first asks for him, so boss() also sets the scene for the later
// calls. Health is told as hpPct, where 10000 is full. quickFight() uses up all tries of the day
// at once, here two, and so the second call is refused.
TEST_F(ClubBossTest, AllMembersFightTheSameBoss) {
  EXPECT_EQ(boss()["currPoint"]["id"].text(), "CB01");
  EXPECT_EQ(boss()["currPoint"]["hpPct"].integer(), 10000);
  const Value blow = quickFight()["data"];
  EXPECT_EQ(blow["fights"].integer(), 2) << "all of today";
  EXPECT_GT(blow["damage"].integer(), 0);
  EXPECT_EQ(quickFight()["resCode"].integer(), codes::kNoTimesLeft);
  EXPECT_EQ(clubs().read(club)->week[ClubDeed::kFight][kAnn], 2) << "both count for the club's week";

  const Value seen = boss(kBob);
  EXPECT_EQ(seen["currPoint"]["hpPct"], blow["hpPct"]);
  EXPECT_LT(seen["currPoint"]["hpPct"].integer(), 10000);
  // Asked by Bob, who hasn't fought. The only hit so far is Ann's, so she stands first with
  // exactly the damage that her own answer told her.
  const Value rank = ask(kDamageRank, R"({"pointId": "CB01", "start": 1, "end": 20})", kBob)["data"]["lb"];
  EXPECT_EQ(ask(kDamageRank, R"({"pointId": "CB02"})", kBob)["data"]["lb"].size(), 0u) << "the next one isn't here yet";
  EXPECT_EQ(rank.at(0)["rid"].text(), kAnn);
  EXPECT_EQ(rank.at(0)["dps"], blow["damage"]);
}

TEST_F(ClubBossTest, EveryMemberIsRewardedForADefeatedBoss) {
  // The rival and Bob's open fight are both taken while CB01 still stands. Afterwards boss() tells
  // of CB02, and a fight begun then could not show what happens to one that others have overtaken.
  const Value rival = boss()["pkInfo"]["rivalPkInfo"]["clubId"];
  const Value late = ask(kBeginFight, R"({"pointId": "CB01"})", kBob);
  ASSERT_EQ(late["resCode"].integer(), 0);
  // With 1 health left any blow defeats him, so the test doesn't depend on how strong Ann is.
  editClub([](Club& club) { club.boss.hp = 1; });
  EXPECT_TRUE(quickFight()["data"]["last"].present());
  EXPECT_EQ(boss()["currPoint"]["id"].text(), "CB02");
  EXPECT_TRUE(hasNews("Club_News_RaceWon")) << "the others need two days at least";
  const auto felledBy = [&](const Value& who) {
    const Value all = ask(kPointPassRank, R"({"pointId": "CB01", "start": 1, "end": 20})")["data"]["lb"];
    return std::ranges::any_of(all.items(), [&](const Value& one) { return one["clubId"] == who; });
  };
  EXPECT_TRUE(felledBy(club));
  EXPECT_FALSE(felledBy(rival)) << "and the list says so, too";

  // Whoever has defeated the boss, the news for the chat contains all facts that its texts need.
  const auto& news = server->game().get<Neighbours>().news();
  // The search compares the occasion of each piece of news. The check for end() has to stop the
  // test, because told is dereferenced right after it.
  const auto told = std::ranges::find(news, "ThanksGiant", &Neighbours::News::occasion);
  ASSERT_NE(told, news.end());
  for (const Value& fact : testConfig().getDataByNameIdAndKey("ChatOccasion", "Giant", "Facts").items())
    EXPECT_TRUE(told->facts.contains(fact.view())) << fact.text();

  // Bob is still fighting when the boss is defeated, so he gets his fight back.
  EXPECT_TRUE(loseFight(late["data"], kBob)["data"]["killedByOther"].present());
  EXPECT_EQ(boss(kBob)["challengeTimes"]["value"].integer(), 2);

  // Three cases of the same claim: Cat joined after the boss fell and gets nothing, Bob was there
  // and is paid, and Bob's second claim finds nothing left.
  join(club, kCat);
  EXPECT_FALSE(ask(kTakeAllRewards, "{}", kCat)["data"].has("reward")) << "he fell before she came";
  EXPECT_FALSE(ask(kTakeAllRewards, "{}", kBob)["data"]["reward"].empty());
  EXPECT_FALSE(ask(kTakeAllRewards, "{}", kBob)["data"].has("reward"));
  // Ann has not claimed her reward. When she leaves the club it comes by letter.
  ask(kQuitClub);
  EXPECT_EQ(lettersOf("Mail_ClubBoss"), 1);
  // Coming back must not open the claim again, since the letter has already paid it. Nor may she
  // fight on the same day.
  join(club, kAnn);
  EXPECT_FALSE(ask(kTakeAllRewards)["data"].has("reward"));
  EXPECT_EQ(code(kBeginFight, R"({"pointId": "CB02"})"), codes::kConditionMissing) << "who runs in and out waits a day";
}

TEST_F(ClubBossTest, NewMembersGetNoRewardsForEarlierDamage) {
  // The club has no boss until somebody asks, so boss() must come before the edit. Otherwise there
  // would be no health to take a tenth of.
  boss();
  // Nine tenths of the health are gone but he still stands, so what Bob can take here is for
  // damage and not for a defeat.
  editClub([](Club& club) { club.boss.hp = club.boss.hpMax / 10; });
  join(club, kCat);
  EXPECT_FALSE(ask(kTakeAllRewards, "{}", kCat)["data"].has("reward")) << "others did that";
  EXPECT_TRUE(ask(kTakeAllRewards, "{}", kBob)["data"].has("reward"));
}

TEST_F(ClubBossTest, AnAbandonedFightIsFinishedByTheTeam) {
  boss();
  // The answer is kept for its logicSeed, by which the late report below names the fight.
  const Value fight = ask(kBeginFight, R"({"pointId": "CB01"})")["data"];
  // Forty minutes are enough for an open fight to count as abandoned. Then poll() finishes it
  // without the player, and the boss loses health.
  clock.advance(40 * 60);
  server->game().poll();
  EXPECT_LT(boss()["currPoint"]["hpPct"].integer(), 10000);
  const Value late = Value::map({{"battle", fight["logicSeed"]}, {"pointId", "CB01"}, {"resultData", Value::map()}});
  // The report comes after the server has finished the fight. It is answered as not expired, and
  // the fallback of -1 keeps a missing field from passing as that 0. The fight costs one try of
  // the two, not one for each ending.
  EXPECT_EQ(ask(kEndFight, late)["data"]["battleExpired"].integer(-1), 0);
  EXPECT_EQ(boss()["challengeTimes"]["value"].integer(), 1);
}

TEST_F(ClubBossTest, AFightThatFailsDoesNotStopOtherAbandonedFights) {
  const std::string other = foundClub(kCat, "The Dry Socks");
  change(kCat, [&](PlayerData&) {
    // The club is copied, changed and written back with keep(). Without keep() the change would
    // stay in the copy.
    Club grown = *clubs().read(other);
    grown.techs = clubs().read(club)->techs;
    clubs().keep(grown);
  });
  for (const char* who : {kAnn, kCat}) {
    boss(who);
    ASSERT_EQ(code(kBeginFight, R"({"pointId": "CB01"})", who), 0);
  }
  // A boss whom the tables don't have, as if an update had removed him.
  editClub([](Club& club) { club.boss.point = "CB_Gone"; });
  // The club's boss and Ann's open fight must name the same missing boss, so that it is the
  // finishing of her fight that runs into him.
  change(kAnn, [](PlayerData& data) { data.secret("clubGiant.battle").set("stageId", "CB_Gone"); });
  // The failure is expected, so its log lines are swallowed. The sink is put back right after
  // poll(), before the checks, so that later messages are seen again.
  qel::Log::setSink([](auto, auto, auto) {});
  clock.advance(40 * 60);
  server->game().poll();
  qel::Log::setSink({});
  // Cat's fight counts for her club although Ann's failed in the same poll(). Ann's broken fight
  // is dropped, too, or it would keep her from beginning another.
  EXPECT_EQ(clubs().read(other)->week[ClubDeed::kFight][kCat], 1);
  EXPECT_TRUE(std::as_const(player()).secret("clubGiant.battle").isNull()) << "she is free for another one";
}

TEST_F(ClubBossTest, AnInterruptedPlayerGetsTheSameFightAgain) {
  const auto tries = [this] { return boss()["challengeTimes"]["value"].integer(); };
  const auto begin = [this] { return ask(kBeginFight, R"({"pointId": "CB01"})"); };
  boss();
  // Beginning a fight takes no try, only its end does. In the first turn left is 1: two tries
  // while the fight is open, one after it is lost. The second turn goes from one to none.
  for (int left = 1; left >= 0; --left) {
    const Value fight = begin()["data"];
    EXPECT_EQ(tries(), left + 1);
    EXPECT_FALSE(fight["comboArt"].empty()) << "the chain of the day";
    // A second begin must give back the open fight with all its data, not draw a new one.
    // Otherwise a player could begin again until the fight suits him.
    EXPECT_EQ(begin()["data"], fight);
    constexpr const char* kDanced = "eventpoints.comboEarned";
    // The mark is set while the fight is open, and must be gone after its end, or it would carry
    // over into the next fight.
    change(kAnn, [](PlayerData& data) { data.secret(kDanced) = true; });
    EXPECT_EQ(loseFight(fight, kAnn)["resCode"].integer(), 0);
    EXPECT_FALSE(std::as_const(player()).secret(kDanced).boolean()) << "not in this fight";
    EXPECT_EQ(tries(), left);
  }
  EXPECT_EQ(begin()["resCode"].integer(), codes::kNoTimesLeft);
  pass(1);
  // A new day brings two tries, and one fight is left open. The quick fight counts it among its
  // two, so none remain.
  ASSERT_EQ(begin()["resCode"].integer(), 0);
  EXPECT_EQ(quickFight()["data"]["fights"].integer(), 2) << "the open one, too";
  EXPECT_EQ(tries(), 0);
}

TEST_F(ClubBossTest, AnAbandonedFightCostsNoTryIfOthersHaveDefeatedTheBoss) {
  boss();
  ASSERT_EQ(code(kBeginFight, R"({"pointId": "CB01"})", kBob), 0);
  editClub([](Club& club) { club.boss.hp = 1; });
  quickFight();
  // The open fight belongs to CB01, while boss() already tells of CB02. Its try is held back until
  // the fight is settled, so he sees 1. Once poll() has dropped it as abandoned, he has both
  // again.
  EXPECT_EQ(boss(kBob)["challengeTimes"]["value"].integer(), 1) << "he may still come back to it";
  clock.advance(40 * 60);
  server->game().poll();
  EXPECT_EQ(boss(kBob)["challengeTimes"]["value"].integer(), 2);
}

TEST_F(ClubBossTest, ANeighbourDefeatsTheBossWhenNoRealPlayerComes) {
  boss();
  editClub([](Club& club) {
    // A failed ASSERT leaves only this lambda: the edits below it are skipped, but the rest of the
    // test still runs.
    ASSERT_GT(club.boss.neighboursShare, 0);
    club.boss.since -= 4 * 86400;
    // One hundredth is less than the fiftieth that neighbours leave for people. So they wait:
    // twelve hours are too few, and after seventeen one of them has struck the last blow.
    club.boss.hp = club.boss.hpMax / 100;
  });
  EXPECT_EQ(boss()["currPoint"]["id"].text(), "CB01") << "people may have it first";
  clock.advance(12 * 3600);
  EXPECT_EQ(boss()["currPoint"]["id"].text(), "CB01");
  clock.advance(5 * 3600);
  EXPECT_EQ(boss()["currPoint"]["id"].text(), "CB02");
  EXPECT_TRUE(hasNews("Club_News_RaceLost"));
}

TEST_F(ClubBossTest, NeighboursHelpWhenTheStrongestPlayerHasLeft) {
  const double combat = player().at("player.topHeroesCombat").number();
  // This must come before the first boss(), because the boss's health is set when he comes. Ann
  // counts tenfold in it, and after she has left Bob alone could hardly deal the people's part.
  change(kAnn, [&](PlayerData& data) { data.set("player.topHeroesCombat", combat * 10); });
  ASSERT_EQ(boss()["currPoint"]["id"].text(), "CB01");
  ASSERT_EQ(code(kQuitClub, "{}"), 0);
  pass(6, kBob);
  EXPECT_GT(boss(kBob)["currPoint"]["hpPct"].integer(), 5000) << "people may do their part";
  pass(1, kBob);
  const std::int64_t half = boss(kBob)["currPoint"]["hpPct"].integer();
  EXPECT_GT(half, 2000);
  EXPECT_LT(half, 5000);
  pass(1.1, kBob);
  // 200 of 10000 is a fiftieth, where the neighbours stop. The 0.8 days that follow are about
  // nineteen hours, longer than they wait for a real player.
  EXPECT_EQ(boss(kBob)["currPoint"]["hpPct"].integer(), 200) << "the last blow is Bob's, if he comes";
  pass(0.8, kBob);
  EXPECT_EQ(boss(kBob)["currPoint"]["id"].text(), "CB02");
}

TEST_F(ClubBossTest, TheNextPlayerInAnAbandonedClubGetsABossOfFittingHealth) {
  boss();
  // Read now, because the boss is set up anew for the next player and this value would be lost.
  const double strong = clubs().read(club)->boss.hpMax;
  editClub([](Club& club) { club.boss.hp = club.boss.hpMax / 10; });
  for (const char* who : {kAnn, kBob}) EXPECT_EQ(code(kQuitClub, "{}", who), 0);
  EXPECT_EQ(lettersOf("Mail_ClubBoss_Left"), 1) << "what was reached on the way";
  EXPECT_EQ(lettersOf("Mail_ClubBoss"), 0) << "he has not fallen";
  const double combat = player(kCat).at("player.topHeroesCombat").number();
  change(kCat, [&](PlayerData& data) { data.set("player.topHeroesCombat", combat / 10); });
  ASSERT_EQ(join(club, kCat), 0);
  EXPECT_EQ(clubs().read(club)->boss.point, "CB01") << "before anybody looks";
  EXPECT_EQ(boss(kCat)["currPoint"]["hpPct"].integer(), 10000);
  // Only Cat counts now, with a tenth of her strength, so the new boss has less than a tenth of
  // the health that Ann's and Bob's had. Had the old one stayed, she would have met him nearly
  // beaten.
  EXPECT_LT(clubs().read(club)->boss.hpMax, strong / 10);
}

TEST_F(ClubBossTest, ABossComesThoughNoMemberAsksForIt) {
  // The club is only read here. boss() would be a member's request, and the test is about a boss
  // who comes without one.
  EXPECT_EQ(clubs().read(club)->boss.point, "");
  clock.advance(86400);
  EXPECT_EQ(clubs().read(club)->boss.point, "CB01");
  EXPECT_FALSE(clubs().read(club)->week[ClubDeed::kFight].empty()) << "neighbours fight him, for the club's week";
}

/// The boss's health depends on the active real players. Without any he would have almost none, so he comes only once
/// there are some.
TEST_F(ClubBossTest, NoBossComesWhileRealPlayersStayAway) {
  clock.advance(4 * 86400);
  EXPECT_EQ(clubs().read(club)->boss.point, "") << "others may look at the club";
  // No time passes, but a real player is there again, and that is what the boss has waited for.
  // His health must then be more than one day's fights can deal.
  pass(0);
  EXPECT_EQ(boss()["currPoint"]["id"].text(), "CB01");
  EXPECT_LT(quickFight()["data"]["damage"].number(), clubs().read(club)->boss.hpMax);
}

TEST_F(ClubBossTest, TheNextBossWaitsForRealPlayersToo) {
  const std::int64_t began = boss()["roundStartTime"].integer();
  editClub([](Club& club) { club.boss.hp = 1; });
  // The open fight is left for poll(), which comes a week later, when no real player counts as
  // active any more. So CB01 falls, but the point stays empty until somebody returns.
  ASSERT_EQ(code(kBeginFight, R"({"pointId": "CB01"})"), 0);
  // The server is off, so nobody ends the fight.
  clock.advance(7 * 86400);
  server->game().poll();
  EXPECT_TRUE(clubs().read(club)->boss.defeated.contains("CB01"));
  EXPECT_EQ(clubs().read(club)->boss.point, "");
  pass(0);
  EXPECT_EQ(boss()["currPoint"]["id"].text(), "CB02");
  EXPECT_GT(clubs().read(club)->boss.hpMax, 1000);
  EXPECT_EQ(boss()["roundStartTime"].integer(), began) << "it is the same round";
}

TEST_F(ClubBossTest, ARoundEndsThoughItsLastBossIsGoneFromTheTables) {
  // There is no current boss yet, only a record of defeated ones that holds every boss in the
  // tables. So boss() has to choose the next one and finds none left.
  editClub([&](Club& club) {
    for (const std::string& point : ClubBossRules(server->game().world()).getClubBossPoint())
      club.boss.defeated[point].hpMax = 1;
  });
  // The club has defeated every boss in the tables, so the round is over, and the first boss comes again.
  EXPECT_EQ(boss()["currPoint"]["id"].text(), "CB01");
  EXPECT_EQ(boss()["passedPoints"].size(), 0u);
}

TEST_F(ClubBossTest, BothRacingClubsShowThreePlayersToLike) {
  boss();
  clock.advance(6 * 3600);
  const Value race = boss()["pkInfo"];
  const Value &own = race["selfPkInfo"]["topPlayers"], &rivals = race["rivalPkInfo"]["topPlayers"];
  EXPECT_EQ(own.size(), 3u) << "neighbours hit him, too";
  ASSERT_EQ(rivals.size(), 3u);
  const std::int64_t gold = held("IR_Gold");
  for (const Value& one : rivals.items()) EXPECT_EQ(code(kAddLike, Value::map({{"rid", one["rid"]}})), 0);
  // Each accepted like brings 2000 gold, so three make 6000.
  EXPECT_EQ(held("IR_Gold"), gold + 6000);
}

/// Neighbours deal damage bit by bit, but the ranking shows it only in whole fights. Less would look as if they hardly
/// tried.
TEST_F(ClubBossTest, TheRankingCountsOnlyWholeFightsOfNeighbours) {
  const auto hitters = [&] {
    return ask(kDamageRank, R"({"pointId": "CB01", "start": 1, "end": 50})")["data"]["lb"].size();
  };
  boss();
  clock.advance(10 * 60);
  boss();
  // Ten minutes of blows already lower his health but don't make up a whole fight for any
  // neighbour, so the list is still empty. Six hours later some have one.
  EXPECT_GT(clubs().read(club)->boss.neighboursDealt, 0);
  EXPECT_EQ(hitters(), 0u);
  clock.advance(6 * 3600);
  boss();
  EXPECT_GT(hitters(), 0u);
}

TEST_F(ClubBossTest, NeighboursFightTheBossInTheCourseOfTheDay) {
  const auto came = [&] { return ask(kMembersProgress)["data"]["came"].integer(); };
  boss();
  EXPECT_EQ(came(), 0);
  clock.advance(5 * 3600);
  const std::int64_t early = came();
  EXPECT_GT(early, 0);
  clock.advance(5 * 3600);
  EXPECT_GT(came(), early);
  quickFight();
  // Ann's own fight has just been added. The count in the race window and the one in the members'
  // list have to agree on it.
  EXPECT_EQ(boss()["pkInfo"]["selfPkInfo"]["attendMemberCount"].integer(), came());
}

TEST_F(ClubBossTest, NoClubRacesAgainstItself) {
  for (int number = 1; number <= 8; ++number) {
    const std::string own = "n" + std::to_string(number) + "_1";
    ASSERT_EQ(join(own, kCat), 0);
    change(kCat, [&](PlayerData& data) {
      // Cat goes through eight clubs in a row. Putting the count back each time keeps the joins
      // from adding up.
      data.set("player.playerClub.joinedClubCount", 1);
      Club grown = *clubs().read(own);
      grown.techs = json(R"({"ClubTech_House": {"points": {"Club_Contribute_1": {"level": 3}}}})");
      clubs().keep(grown);
    });
    const Value race = boss(kCat)["pkInfo"];
    ASSERT_EQ(race["selfPkInfo"]["clubId"].text(), own);
    EXPECT_NE(race["rivalPkInfo"]["clubId"].text(), own);
    EXPECT_FALSE(race["rivalPkInfo"]["clubName"].text().empty());
    ask(kQuitClub, "{}", kCat);
  }
}

/// For clubs of the town, the ranking only estimates when they defeat their bosses. But it must not list a club whose
/// boss a real player still sees.
TEST_F(ClubBossTest, ABossWithHealthLeftIsNotCountedAsDefeated) {
  // The ranking goes by the month, so late in the month many clubs of the town have had time to
  // defeat the boss. Steps of a day always reach the 28th, as every month has one.
  const auto& time = server->game().world().get<TimeUtil>();
  while (time.remoteDate(time.now()).day != 28) clock.advance(86400);
  // The loop has only moved the clock. Cat has to show herself first, since a club without active
  // real players gets no boss.
  ask(kRequestPlayerInfo, "{}", kCat);
  const std::string own = "n1_1";
  ASSERT_EQ(join(own, kCat), 0);
  const auto defeatRanking = [&](const std::string& who) {
    return ask(kPointPassRank, R"({"pointId": "CB01", "start": 1, "end": 20})", who)["data"];
  };
  change(kCat, [&](PlayerData&) {
    Club grown = *clubs().read(own);
    grown.techs = json(R"({"ClubTech_House": {"points": {"Club_Contribute_1": {"level": 3}}}})");
    clubs().keep(grown);
  });
  const Value now = boss(kCat);
  ASSERT_EQ(now["currPoint"]["id"].text(), "CB01");
  const Value seen = defeatRanking(kCat);
  EXPECT_GT(seen["lb"].size(), 0u) << "others have done it this month";
  // A rank of -1 means that the club isn't in the list.
  EXPECT_EQ(seen["selfClub"]["rank"].integer(), -1);
  for (const Value& one : seen["lb"].items()) {
    EXPECT_NE(one["clubId"].text(), own);
    EXPECT_NE(one["clubId"], now["pkInfo"]["rivalPkInfo"]["clubId"]) << "they race for him now";
  }
  change(kCat, [&](PlayerData&) {
    // The club is read anew. The copy above was made before boss(), and keeping it would undo what
    // has happened since.
    Club strong = *clubs().read(own);
    server->game().get<ClubBossHost>().hit(strong, kCat, strong.boss.hpMax);
    clubs().keep(strong);
  });
  EXPECT_GT(defeatRanking(kCat)["selfClub"]["rank"].integer(), 0);
  // Five days after the 28th it is the next month, however long this one is.
  clock.advance(5 * 86400);
  EXPECT_EQ(defeatRanking(kCat)["selfClub"]["rank"].integer(), -1) << "each month begins anew";
}

TEST_F(ClubBossTest, TheRankingKnowsWhenTheRivalHasDefeatedTheBoss) {
  // The town's clubs get their first boss at the beginning of a month, but a race begins on any day.
  const auto& time = server->game().world().get<TimeUtil>();
  while (time.remoteDate(time.now()).day != 20) clock.advance(86400);
  ask(kRequestPlayerInfo);
  const Value rival = boss()["pkInfo"]["rivalPkInfo"]["clubId"];
  const std::int64_t began = time.now();
  // Both values grow a hundredfold, so he is still at full health but can't fall within the three
  // days. Otherwise the club would move on, and the race for CB01 would be over.
  editClub([](Club& club) { club.boss.hp = club.boss.hpMax *= 100; });
  clock.advance(3 * 86400);
  ASSERT_EQ(boss()["currPoint"]["id"].text(), "CB01") << "the club itself is still at it";
  const auto defeated = [&] {
    const Value all = ask(kPointPassRank, R"({"pointId": "CB01", "start": 1, "end": 20})")["data"]["lb"];
    for (const Value& one : all.items())
      if (one["clubId"] == rival) return one["ts"].integer() / 1000;
    // The list gives milliseconds, the clock seconds. 0 stands for a rival who isn't in the list,
    // and it needs this type because both returns must agree.
    return std::int64_t{0};
  };
  EXPECT_GT(defeated(), began + 2 * 86400) << "no club of the town needs less than two days";
  while (time.remoteDate(time.now()).day != 2) clock.advance(86400);
  EXPECT_EQ(defeated(), 0) << "each month begins anew";
}

/// The town's clubs take turns, so the same one races against several others.
TEST_F(ClubBossTest, WhoeverHasWonARaceStandsBeforeTheRival) {
  const auto& time = server->game().world().get<TimeUtil>();
  while (time.remoteDate(time.now()).day != 3) clock.advance(86400);
  const std::string dan = anotherPlayer(4);
  change(dan, [](PlayerData& data) { data.set("player.level", 60); });
  std::set<std::string> rivals;
  for (const std::string& who : {std::string(kCat), dan}) {
    ask(kRequestPlayerInfo, "{}", who);
    const std::string own = foundClub(who, who == dan ? "The Dry Socks" : "The Late Buttons");
    change(who, [&](PlayerData&) {
      Club grown = *clubs().read(own);
      grown.techs = clubs().read(club)->techs;
      clubs().keep(grown);
    });
    const std::string rival = boss(who)["pkInfo"]["rivalPkInfo"]["clubId"].text();
    rivals.insert(rival);
    change(who, [&](PlayerData&) {
      // Read again after boss(), so that the copy holds the boss who is to be hit. A hit of his
      // whole health defeats him at once.
      Club strong = *clubs().read(own);
      server->game().get<ClubBossHost>().hit(strong, who, strong.boss.hpMax);
      clubs().keep(strong);
    });
    const Value all = ask(kPointPassRank, R"({"pointId": "CB01", "start": 1, "end": 20})", who)["data"]["lb"];
    EXPECT_TRUE(std::ranges::none_of(all.items(), [&](const Value& one) { return one["clubId"].view() == rival; }));
    // The second club starts on the 11th, in a race of its own, after the first one has ended its
    // race on the 3rd.
    clock.advance(8 * 86400);
  }
  EXPECT_EQ(rivals.size(), 1u);
  while (time.remoteDate(time.now()).day != 5) clock.advance(86400);
  const Value all = ask(kPointPassRank, R"({"pointId": "CB01", "start": 1, "end": 20})", dan)["data"]["lb"];
  EXPECT_TRUE(std::ranges::any_of(all.items(), [&](const Value& one) { return one["clubId"] == *rivals.begin(); }))
      << "in the next month it defeats him again, like the other clubs of the town";
}

TEST_F(ClubBossTest, OnlyClubsWhoseBossCameOnTheSameDayRace) {
  const auto foundGrown = [this](const std::string& who, const char* name) {
    const std::string id = foundClub(who, name);
    change(who, [&](PlayerData&) {
      Club grown = *clubs().read(id);
      grown.techs = clubs().read(club)->techs;
      clubs().keep(grown);
    });
    return id;
  };
  const std::string other = foundGrown(kCat, "The Dry Socks");
  boss(kCat);
  ASSERT_EQ(boss()["pkInfo"]["rivalPkInfo"]["clubId"].text(), other);
  quickFight(kCat);
  const Value theirs = boss(kCat)["currPoint"]["hpPct"];
  // The rival is a real club here, so its health must be the true one and not an estimate.
  EXPECT_EQ(boss()["pkInfo"]["rivalPkInfo"]["hpPct"], theirs) << "each blow is told";

  pass(1);
  const std::string dan = anotherPlayer(4);
  change(dan, [](PlayerData& data) { data.set("player.level", 60); });
  foundGrown(dan, "The Late Buttons");
  // Ids that begin with n belong to clubs of the town. Both older clubs got their boss a day
  // earlier, so neither may be the rival.
  EXPECT_TRUE(boss(dan)["pkInfo"]["rivalPkInfo"]["clubId"].text().starts_with("n")) << "the others are far ahead";
}

TEST_F(ClubBossTest, AFightDoesNotCountIfThePlayerIsRemovedFromTheClub) {
  boss();
  const Value fight = ask(kBeginFight, R"({"pointId": "CB01"})", kBob)["data"];
  EXPECT_EQ(code(kKickOut, Value::map({{"rid", kBob}})), 0);
  EXPECT_EQ(loseFight(fight, kBob)["data"]["battleExpired"].integer(), 1);
  EXPECT_EQ(boss()["currPoint"]["hpPct"].integer(), 10000);
}

/// After the last boss the first one comes again, and can be defeated for a reward again. The larger first reward is
/// given only once.
TEST_F(ClubBossTest, ASecondRoundHasRewardsAgain) {
  auto& bosses = server->game().get<ClubBossHost>();
  const auto defeatAllUntil = [&](const char* point) {
    editClub([&](Club& club) {
      // Each turn defeats the current boss, whose health is read anew. The loop hits before it
      // looks, so that it can also start at the point it is meant to reach.
      do bosses.hit(club, kAnn, club.boss.hpMax);
      while (club.boss.point != point);
    });
  };
  const auto reward = [&] {
    const auto rewards = ClubBossRules(world()).getPointReward(bosses.bossOf(player(), *clubs().read(club)), "CB01");
    // An empty text means that there is nothing to take for CB01.
    return rewards && !rewards->empty() ? rewards->front().rewardId : "";
  };
  boss();
  defeatAllUntil("CB02");
  EXPECT_EQ(reward(), "R_ClubBoss_First_1");
  EXPECT_TRUE(ask(kTakeAllRewards)["data"].has("reward"));
  EXPECT_EQ(reward(), "");
  // This defeats the rest of the bosses and begins the second round. CB01's reward was taken
  // before, but those of the later bosses were not.
  defeatAllUntil("CB01");
  for (const char* who : {kAnn, kBob})
    EXPECT_GT(lettersOf("Mail_ClubBoss", who), 0) << who << ": what was not taken comes when the round ends";
  EXPECT_FALSE(ask(kTakeAllRewards)["data"].has("reward"));

  defeatAllUntil("CB02");
  EXPECT_EQ(reward(), "R_ClubBoss_Pass");
  EXPECT_TRUE(ask(kTakeAllRewards)["data"].has("reward"));
  EXPECT_FALSE(ask(kTakeAllRewards)["data"].has("reward"));
}

TEST_F(ClubBossTest, OnlyMembersOfTheRacingClubsCanBeLiked) {
  boss();
  clock.advance(6 * 3600);
  const std::int64_t gold = held("IR_Gold");
  const Value rival = boss()["pkInfo"]["rivalPkInfo"]["topPlayers"].at(0)["rid"];
  EXPECT_EQ(code(kAddLike, Value::map({{"rid", rival}})), 0);
  // A second like for the same player on one day is refused, and so are those for outsiders and
  // for oneself. None of them brings gold or costs a like.
  EXPECT_EQ(code(kAddLike, Value::map({{"rid", rival}})), codes::kAlreadyDone);
  EXPECT_EQ(code(kAddLike, Value::map({{"rid", kCat}})), codes::kBadRequest) << "she is in neither club";
  EXPECT_EQ(code(kAddLike, Value::map({{"rid", kAnn}})), codes::kBadRequest);
  EXPECT_EQ(held("IR_Gold"), gold + 2000);
  // The field counts the likes that are left: three a day, less the one that was accepted.
  EXPECT_EQ(player().at("player.playerClub.clubBossInfo.likeTimes").integer(), 2);
  pass(1);
  EXPECT_EQ(code(kAddLike, Value::map({{"rid", kBob}})), 0);
  pass(1);
  EXPECT_EQ(code(kAddLike, Value::map({{"rid", kBob}})), 0) << "each day anew";
  change(kBob, [](PlayerData& data) { data.set("player.level", 20); });
  EXPECT_EQ(code(kAddLike, Value::map({{"rid", rival}}), kBob), codes::kLocked) << "he has never been to the window";
}

class ClubBossHealthTest : public testing::Test {
 protected:
  /// All real players together deal 300 damage in one fight each. Nearly all members are neighbours.
  ClubBossHealthTest() { health.setHealth(boss, 300, 1); }
  /// The damage that neighbours deal so many days after the boss has come. He can be fought 19 hours a day.
  double damageAfter(double days) {
    // For one day this makes 86400 seconds, of which 68400, or 19 hours, are time to fight.
    const auto seconds = static_cast<std::int64_t>(days * 86400);
    return health.neighboursDamage(boss, boss.since + seconds, seconds / 24 * 19);
  }
  // neighboursDamage() only tells what is due. A test has to book the blow itself, in both fields,
  // or the same damage would be due again.
  void dealByNeighbours(double blow) { boss.hp -= blow, boss.neighboursDealt += blow; }

  const ClubBossHealth health{testConfig().constant("ClubBoss_Health")};
  ClubBossRecord boss{.since = 1'000'000};
};

TEST_F(ClubBossHealthTest, IsFourFightsOfAllRealPlayersPlusTheNeighboursShare) {
  // Four fights of 300 are 1200 for the people. The neighbours' 2800 come on top, seven tenths of
  // the whole.
  EXPECT_NEAR(boss.hpMax, 4000, 1);
  EXPECT_EQ(boss.hp, boss.hpMax);
  health.setHealth(boss, 300, 0);
  EXPECT_EQ(boss.hpMax, 1200) << "people alone";
  EXPECT_EQ(damageAfter(3), 0);
}

TEST_F(ClubBossHealthTest, NeighboursDealTheirShareInTwoDays) {
  EXPECT_EQ(damageAfter(0), 0);
  // Half of the 2800 is due after one day. What has been dealt is taken off, so on the second day
  // again 1400 are due and not 2800.
  EXPECT_NEAR(damageAfter(1), 1400, 1);
  dealByNeighbours(damageAfter(1));
  EXPECT_EQ(damageAfter(1), 0) << "he is hit once for each hour";
  EXPECT_NEAR(damageAfter(2), 1400, 1);
  dealByNeighbours(damageAfter(2));
  EXPECT_EQ(damageAfter(5), 0) << "the rest is for people";
  // 1200 are left for people after the second day. Of these the neighbours take over half by the
  // seventh.
  EXPECT_NEAR(damageAfter(7), 600, 1) << "who may never come: after six days the others help";
}

TEST_F(ClubBossHealthTest, RealPlayersMayDealTheLastBlowFirst) {
  // By the second day 2800 would be due, but only 500 are left. They deal 420 and stop at 80,
  // which is 4000 / 50.
  boss.hp = 500;
  dealByNeighbours(damageAfter(2));
  EXPECT_EQ(boss.hp, 80) << "a fiftieth";
  EXPECT_EQ(damageAfter(2.5), 0);
  // 2.7 days are 64.8 hours, just past the two days and sixteen hours. At 2.5 days, or 60 hours,
  // they still wait.
  EXPECT_EQ(damageAfter(2.7), 80) << "sixteen hours later nobody has come";
}

TEST(ClubBossSleep, IsFromMidnightToFive) {
  constexpr std::int64_t kHour = 3600;
  EXPECT_EQ(ClubBossHealth::awakeBetween(0, 5 * kHour), 0);
  EXPECT_EQ(ClubBossHealth::awakeBetween(4 * kHour, 6 * kHour), kHour);
  // From 20 to 24 o'clock there are four hours, then five of sleep, then one more until 6. Over
  // two whole days it is twice 19.
  EXPECT_EQ(ClubBossHealth::awakeBetween(20 * kHour, 30 * kHour), 5 * kHour);
  EXPECT_EQ(ClubBossHealth::awakeBetween(0, 48 * kHour), 38 * kHour);
}

}  // namespace
}  // namespace qel
