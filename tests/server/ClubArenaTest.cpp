// The club arena, called Derby on the screen: a week of fights with special rules between clubs of similar strength.
#include <gtest/gtest.h>

#include "ClubLife.h"
#include "legs/TimeUtil.h"
#include "protocol/chat.h"
#include "protocol/playerinfo.h"
#include "protocol/rank.h"
#include "qel/gameplay/arena/model/ArenaReport.h"
#include "qel/gameplay/club/model/ClubArena.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "server/core/Archive.h"
#include "support/Calendar.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;

// Takes clubs through whole weeks of the club arena by moving the clock, sending requests and
// reading the answers, letters and stored records. A week runs from Monday, when leagues are
// drawn, to Sunday, when it is decided and the letters for the themes arrive; a prize left in the
// box follows by letter on Monday. Most tests begin on a Tuesday with Ann in a neighbours' club,
// fight against a rival from her board and then walk to Sunday or Monday. Rivals can be replaced
// only on boards that exist, so a player has to look at the arena first.
class ClubArenaTest : public ClubLife {
 protected:
  /// Goes to a Tuesday on which Ann is in a club that takes part in the club arena.
  void beginWeek() {
    // After this time the town has clubs to fight with.
    clock.advance(90 * 86400);
    // Both leave the club that the fixture gave them. Ann joins one of the neighbours' clubs,
    // while Bob stays without a club, so that each test can choose one for him.
    ask(kQuitClub);
    ask(kQuitClub, "{}", kBob);
    join(server->game().get<Neighbours>().roleId(1), kAnn);
    toWeekday(2);
  }
  // Goes forward day by day and stays where it is if the weekday is already right. To be sure of
  // reaching another week, go to a different day first, as with 7 and then 1.
  void toWeekday(int weekday) {
    const auto& time = server->game().world().get<TimeUtil>();
    while (time.getWeek(time.now()) != weekday) pass(1);
  }
  // This sends a real request, so it also makes the server do what is due at that time. Some tests
  // call it for that alone and ignore the result.
  ClubArena arenaNow(const std::string& who = kAnn) {
    return readFields<ClubArena>(ask(kArenaMain, "{}", who)["data"]["main"]);
  }
  /// Sets the only rival whom a player can fight, in all themes.
  void setRival(const std::string& who, const std::string& rival, int place) {
    // Only boards that the player already has are changed. Without any, the loop does nothing and
    // the player would later meet ordinary rivals.
    change(who, [&](PlayerData& data) {
      for (const std::string& key : data.secretKeys("contest.derby."))
        data.secret(key).set("rivals", Value::list({Value::map({{"roleId", rival}, {"place", place}})}));
    });
  }
  /// Fights against the lowest of the rivals in a theme.
  int fight(std::size_t theme = 0, const std::string& who = kAnn) {
    const ClubArenaThemeRecord board = arenaNow(who).themes.at(theme);
    // The theme must have at least one rival, because `back()` of an empty list is undefined. The
    // rival's place is sent along as this board shows it, so the board is read anew for each
    // fight.
    const auto& rival = board.matchRivals.back();
    return code(kArenaFight, Value::map({{"themeId", board.id}, {"rid", rival.rid}, {"place", rival.place}}), who);
  }
};

/// On a new server no club has enough strong members for the club arena. A club that will have them soon names the
/// Monday on which it can begin.
TEST_F(ClubArenaTest, AClubTakesPartFromTheMondayThatItNames) {
  // This week's leagues are drawn now, while all clubs are still too small.
  clock.advance(1200);
  server->poll();
  // Ann must be free to try one club after the other.
  ask(kQuitClub);
  // The clubs by the time that they name, in server seconds.
  std::map<std::int64_t, std::vector<std::string>> named;
  // Ann joins each club just long enough to read its date. A club without a date answers 0 and is
  // left out of the map.
  for (const int number : {1, 4, 8, 12, 40}) {
    const std::string id = server->game().get<Neighbours>().roleId(number);
    ASSERT_EQ(join(id, kAnn), 0);
    EXPECT_FALSE(arenaNow().takesPart);
    EXPECT_EQ(arenaNow().themes.size(), 3u) << "what it would be like";
    const std::int64_t from = info()["derbyFrom"].integer();
    ask(kQuitClub);
    // Clubs with the same Monday are tried together. The map is sorted by time, so the clock below
    // only has to go forward.
    if (from) named[from].push_back(id);
    EXPECT_EQ(from > 0, number != 40) << "nobody grows in the last one";
  }
  int visitors = 10;
  for (const auto& [from, clubs] : named) {
    EXPECT_EQ(server->game().world().get<TimeUtil>().getWeek(from), 1);
    // Each club is joined by another new player, because one who leaves a club fights for it until the week ends.
    const auto takesPart = [&](const std::string& id) {
      // The number grows with each call, so no visitor is used twice, not even for the same club
      // before and after its Monday.
      const std::string visitor = anotherPlayer(++visitors);
      change(visitor, [](PlayerData& data) { data.set("player.level", 60); });
      EXPECT_EQ(join(id, visitor), 0);
      return arenaNow(visitor).takesPart;
    };
    // Poll the server every day, because leagues are drawn on Mondays.
    const auto until = [&](std::int64_t time) {
      // `left` is in seconds, but `pass` takes days. With 200,000 seconds left, the steps are 1
      // day, 1 day and 27,200 / 86,400 = 0.31 days. If the time has already come, nothing happens.
      for (std::int64_t left; (left = time - server->game().world().get<TimeUtil>().now()) > 0; server->poll())
        pass(static_cast<double>(std::min<std::int64_t>(left, 86400)) / 86400);
    };
    // Ten minutes before the named time the club must still be out, and twenty minutes after it,
    // when the leagues have been drawn, it must be in. So the date is neither too early nor too
    // late.
    until(from - 600);
    for (const std::string& id : clubs) EXPECT_FALSE(takesPart(id)) << id;
    until(from + 1200);
    for (const std::string& id : clubs) EXPECT_TRUE(takesPart(id)) << id;
  }
}

TEST_F(ClubArenaTest, AWeekIsFoughtDecidedAndRewarded) {
  beginWeek();
  ClubArena arena = arenaNow();
  ASSERT_TRUE(arena.takesPart);
  ASSERT_EQ(arena.themes.size(), 3u);
  EXPECT_GT(arena.totalScore, 0) << "of the places that the first look shows";
  EXPECT_EQ(arena.clubs.size(), 8u);
  // The rank list and the arena's main page must agree on the club's place from the start.
  EXPECT_EQ(ask(protocol::rank::kClubArenaRank, R"({"start": 1, "end": 20})")["data"]["self"]["rank"].asInt(),
            arena.clubRank)
      << "before anybody has fought";
  ASSERT_FALSE(arena.themes[0].matchRivals.empty());
  EXPECT_EQ(code(kArenaTakeBox, "{}"), codes::kAlreadyDone) << "who has not fought has earned nothing";

  for (int times = 0; times < 3; ++times) ASSERT_EQ(fight(), 0) << times;
  EXPECT_EQ(arenaNow().challengeTimes, 0);
  // The fallback of -1 tells a missing number from a real 0: the club takes part, but no fights
  // are left today.
  EXPECT_EQ(ask(kClubInfo)["data"]["today"]["derby"].integer(-1), 0);
  const Value reports = ask(kArenaReports)["data"]["reports"];
  ASSERT_EQ(reports.size(), 3u);
  // Only players who have come this far may share things in the chat.
  winCampaign();
  const Value shown = Value::map({{"reportId", reports.at(0)["reportId"]}, {"gameEnv", GameEnvType::kClubArena}});
  EXPECT_EQ(code(protocol::chat::kShare, Value::map({{"roomType", protocol::chat::ChatRoomType::kUnion},
                                                     {"type", static_cast<int>(protocol::chat::MessageType::kReport)},
                                                     {"object", shown}})),
            0);
  // Remembered to recognise the same theme when the seasons have gone round.
  const std::string fought = arenaNow().themes[0].id;
  while (arenaNow().canTakeReward) ASSERT_EQ(code(kArenaTakeBox, "{}"), 0);

  // Now it is Sunday.
  clock.advance(5 * 86400);
  server->poll();
  // An ordinary request, not a login, must be enough to bring the result into Ann's data.
  EXPECT_EQ(code(protocol::mailbox::kUnreadMails, "{}"), 0);
  EXPECT_GT(player().at("player.playerClubArena.clubRank").integer(), 0) << "also for who comes back without a login";
  arena = arenaNow();
  EXPECT_EQ(arena.state, ClubArenaSeasonType::kEnded);
  EXPECT_EQ(code(kArenaBuyTimes, "{}"), kClubArenaOver) << "nobody can use it any more";
  EXPECT_EQ(lettersOf("Mail_ClubArena_Theme"), 3);
  const auto scores = [&] {
    std::vector<std::int64_t> scores;
    for (const ClubArena::Club& one : arenaNow().clubs) scores.push_back(one.score);
    return scores;
  };
  // The scores as they stand on Sunday. Neither the polls of the next hours nor the loss of
  // members may change them.
  const std::vector<std::int64_t> decided = scores();
  for (int hour = 0; hour < 3; ++hour) clock.advance(3600), server->game().poll();
  change(kAnn, [this](PlayerData& data) {
    // The loop goes over a copy of the members, because `removeNeighbour` gets `own` itself and
    // could change the map during the walk.
    Club own = *clubs().of(data);
    for (const auto& [rid, member] : std::map(own.members))
      if (Neighbours::isNeighbour(rid)) clubs().removeNeighbour(rid, own);
  });
  EXPECT_EQ(scores(), decided) << "the prizes are given, whoever leaves now";
  // From Sunday to Monday, when the next week begins.
  pass(1);
  EXPECT_EQ(arenaNow().state, ClubArenaSeasonType::kFight);
  EXPECT_EQ(lettersOf("Mail_ClubArena_Season"), 1) << "the prize of the club's place waited in the box";
  EXPECT_EQ(code(kArenaTakeBox, "{}"), codes::kAlreadyDone);

  // One week has passed since the fights, so one less than the number of seasons is left until the
  // same themes return. With four seasons that would be 21 more days, 28 in all.
  pass(7 * (static_cast<double>(testConfig().getKeysOfTable("ClubArenaSeason").size()) - 1));
  ASSERT_EQ(arenaNow().themes[0].id, fought);
  EXPECT_EQ(ask(kArenaReports)["data"]["reports"].size(), 0u) << "when the same themes come again, nobody has fought";
}

TEST_F(ClubArenaTest, AWeeksFightsAreKeptNoLongerThanTheirReports) {
  beginWeek();
  ASSERT_EQ(fight(0), 0);
  ASSERT_EQ(fight(1), 0);
  // The numbers are collected while the boards still have their notes. After Monday there would be
  // nothing left by which to look up the fights in the archive.
  std::vector<std::int64_t> kept;
  const PlayerData& ann = player();
  for (const std::string& key : ann.secretKeys("contest.derby."))
    for (const Value& note : ann.secret(key)["reports"].items()) kept.push_back(note["number"].integer());
  ASSERT_EQ(kept.size(), 2u);
  for (const std::int64_t number : kept) EXPECT_FALSE(server->game().archive().find(number).isNull());
  toWeekday(1);
  EXPECT_EQ(ask(kArenaReports)["data"]["reports"].size(), 0u);
  // The reports are gone from Ann's list, so their fights must not remain in the archive either.
  for (const std::int64_t number : kept) EXPECT_TRUE(server->game().archive().find(number).isNull());
}

/// If two members of one club fought, they would only swap places.
TEST_F(ClubArenaTest, NobodyMeetsMembersOfHisOwnClub) {
  beginWeek();
  const ClubArena arena = arenaNow();
  // Places count from 1 and the clubs are listed in their order, so the club at place 3 has index
  // 2.
  const std::string own = arena.clubs.at(static_cast<std::size_t>(arena.clubRank) - 1).clubName;
  int met = 0;
  for (int others = 0; others < 12; ++others)
    for (const ClubArenaThemeRecord& theme : arenaNow().themes) {
      // This draws new rivals, but `theme` was read before it. The new ones are therefore checked
      // in the next round, when the arena is read again.
      ask(kArenaRivals, Value::map({{"themeId", theme.id}}));
      for (const auto& rival : theme.matchRivals) {
        EXPECT_NE(rival.clubName, own);
        ++met;
      }
    }
  // Twelve rounds with three themes make 36 lists. Empty or nearly empty lists would pass the
  // check above, so about three rivals in each are required.
  EXPECT_GT(met, 100);
}

TEST_F(ClubArenaTest, ATeamThatIsTooWeakDoesNotDefend) {
  beginWeek();
  const ClubArena arena = arenaNow();
  // Bob needs a club other than Ann's, because members of one club don't meet.
  const auto other = std::ranges::find_if(arena.clubs, [&](const auto& one) { return one.rank != arena.clubRank; });
  ASSERT_EQ(join(other->clubId, kBob), 0);
  const ClubArenaThemeRecord theme = arena.themes.at(0);
  ASSERT_GT(theme.heroes.size(), 1u);
  // One hero of level 1 is as weak as a team can be. `theme` was read before this change and still
  // has the full team for comparison.
  const std::vector<std::string> small{theme.heroes[0]};
  change(kAnn, [&](PlayerData& data) { data.set(codes::heroPath(small[0]) + ".level", 1); });
  ASSERT_EQ(code(kArenaTeam, Value::map({{"themeId", theme.id}, {"heroes", writeFields(small)}})), 0);
  EXPECT_EQ(arenaNow().themes.at(0).heroes, small) << "she attacks with whom she likes";

  // Bob has to look first, so that he has boards on which `setRival` can put Ann.
  arenaNow(kBob);
  setRival(kBob, kAnn, theme.rank);
  const auto met = arenaNow(kBob).themes.at(0).matchRivals;
  ASSERT_EQ(met.size(), 1u);
  // The list of rivals, the player card and the fight itself must all show the stronger team.
  // Otherwise Bob would choose his rival by a strength that he doesn't meet.
  EXPECT_GT(met[0].combat, 2 * arenaNow().themes.at(0).combat);
  const Value card =
      Value::map({{"rid", kAnn}, {"showType", protocol::playerinfo::CombatCmpType::kClubArena}, {"themeId", theme.id}});
  EXPECT_EQ(ask(protocol::playerinfo::kPlayerInfo, card, kBob)["data"]["team"].size(), theme.heroes.size());
  const Value fought = ask(kArenaFight, Value::map({{"themeId", theme.id}, {"rid", kAnn}, {"place", theme.rank}}),
                           kBob)["data"]["fight"];
  EXPECT_EQ(readFields<ArenaFight>(fought).report.defender.heroes.size(), theme.heroes.size());
}

/// Ann leaves her club after a fight. She keeps her place until Monday, and others see it on her player card.
TEST_F(ClubArenaTest, PlayersWhoHaveFoughtKeepTheirPlacesAfterLeavingTheClub) {
  beginWeek();
  ASSERT_EQ(fight(), 0);
  // Read after the fight, because a victory may have changed her place.
  const ClubArenaThemeRecord theme = arenaNow().themes.at(0);
  ASSERT_GT(theme.rank, 0);
  ASSERT_EQ(code(kQuitClub, "{}"), 0);
  ASSERT_TRUE(arenaNow().takesPart) << "until the week ends";
  EXPECT_EQ(arenaNow().themes.at(0).rank, theme.rank);
  const Value card =
      Value::map({{"rid", kAnn}, {"showType", protocol::playerinfo::CombatCmpType::kClubArena}, {"themeId", theme.id}});
  EXPECT_EQ(ask(protocol::playerinfo::kPlayerInfo, card, kBob)["data"]["game"]["rank"].integer(), theme.rank);
}

/// Players who change clubs fight for the old one until Monday. Otherwise friends could choose the winner on Saturday
/// night.
TEST_F(ClubArenaTest, PlayersWhoChangeClubsFightForTheOldOneUntilMonday) {
  beginWeek();
  const ClubArena before = arenaNow();
  const auto ownOf = [](const ClubArena& arena) {
    return arena.clubs.at(static_cast<std::size_t>(arena.clubRank) - 1);
  };
  const auto other = std::ranges::find_if(before.clubs, [&](const auto& one) { return one.rank != before.clubRank; });
  // Bob leaves the same club while his level is too low for the club arena. So he may fight for the new club.
  const auto grows = [this](int level) { change(kBob, [&](PlayerData& data) { data.set("player.level", level); }); };
  // The order matters: Bob is at level 33 while he joins and leaves Ann's club and grows only in
  // the new one. At level 60 he would be bound to the old club as she is.
  grows(33);
  ASSERT_EQ(join(ownOf(before).clubId, kBob), 0);
  for (const char* who : {kAnn, kBob}) {
    ASSERT_EQ(code(kQuitClub, "{}", who), 0);
    ASSERT_EQ(join(other->clubId, who), 0);
  }
  grows(60);
  const ClubArena after = arenaNow();
  // Ann is a member of the other club by now, yet the arena still counts her and her score for the
  // old one.
  EXPECT_EQ(ownOf(after).clubId, ownOf(before).clubId) << "though she has not fought yet";
  EXPECT_EQ(ownOf(after).score, ownOf(before).score);
  ASSERT_EQ(fight(), 0);
  arenaNow(kBob);
  // Ann and Bob are now in the same club but fight for different ones. She must stay on his board
  // as a rival and be shown with the name of her old club.
  setRival(kBob, kAnn, arenaNow().themes.at(0).rank);
  const auto met = arenaNow(kBob).themes.at(0).matchRivals;
  ASSERT_EQ(met.size(), 1u) << "no friend in the Derby";
  EXPECT_EQ(met[0].clubName, ownOf(before).clubName);
  toWeekday(1);
  EXPECT_EQ(ownOf(arenaNow()).clubId, other->clubId);
}

TEST_F(ClubArenaTest, NoFightsAreSoldWhileTheClubTakesNoPart) {
  grant("IR_Diamond", 100);
  const std::int64_t prisms = held("IR_Diamond");
  // The refusal has to come before the payment. Ann has enough diamonds, so a lack of them can't
  // be the reason.
  EXPECT_EQ(code(kArenaBuyTimes, "{}"), kNotInClubArena);
  EXPECT_EQ(held("IR_Diamond"), prisms);
  // Null, not 0: the club has no fights today, which differs from having used them up.
  EXPECT_TRUE(ask(kClubInfo)["data"]["today"]["derby"].isNull());
}

TEST_F(ClubArenaTest, AClubKeepsItsStrengthWhenItsFirstRealPlayerJoins) {
  clock.advance(90 * 86400);
  const std::string id = server->game().get<Neighbours>().roleId(2);
  const auto isStrong = [&] {
    const auto clubs = finder().strengths(5);
    return std::ranges::any_of(clubs, [&](const auto& one) { return one.second == id; });
  };
  // If the club weren't among the strong ones before, its absence later would say nothing about
  // the new member.
  ASSERT_TRUE(isStrong());
  ASSERT_EQ(join(id, kCat), 0);
  EXPECT_TRUE(isStrong()) << "though nobody has read it in the morning";
}

TEST_F(ClubArenaTest, OnlyTheBestOfThreeThemeScoresCountsInFull) {
  beginWeek();
  const ClubArena before = arenaNow();
  // With all heroes at level 199 Ann can beat the first rival on the board, which moves her score
  // far enough to compare.
  change(kAnn, [](PlayerData& data) {
    const Value heroes = data.at("player.develop.heroes");
    for (const auto& [hero, _] : heroes.members()) data.set(codes::heroPath(hero, "level"), 199);
  });
  const ClubArenaThemeRecord& board = before.themes.at(0);
  const auto& rival = board.matchRivals.front();
  ASSERT_EQ(code(kArenaFight, Value::map({{"themeId", board.id}, {"rid", rival.rid}, {"place", rival.place}})), 0);
  // The details come sorted from best to worst. Scores of 101, 51 and 31 would give 101 + 25.5 +
  // 7.75 = 134.25, and the total drops the fraction: 134.
  constexpr double kWeights[] = {1, 0.5, 0.25};
  const auto scores = readFields<ClubArenaScores>(ask(kArenaSelfScore)["data"]);
  ASSERT_EQ(scores.details.size(), 3u);
  double sum = 0;
  for (std::size_t i = 0; i < 3; ++i) {
    EXPECT_EQ(scores.details[i].weight, kWeights[i]);
    if (i > 0) EXPECT_LE(scores.details[i].score, scores.details[i - 1].score);
    sum += scores.details[i].score * kWeights[i];
  }
  const ClubArena now = arenaNow();
  EXPECT_EQ(now.totalScore, static_cast<std::int64_t>(sum));
  const auto ofClub = [](const ClubArena& arena) {
    return arena.clubs.at(static_cast<std::size_t>(arena.clubRank) - 1).score;
  };
  // The club grows by just what Ann's weighted total grows. Adding her total for each of the three
  // themes would make the difference three times as large.
  EXPECT_EQ(ofClub(now) - ofClub(before), now.totalScore - before.totalScore) << "once, in however many themes";

  toWeekday(7);
  ASSERT_EQ(arenaNow().state, ClubArenaSeasonType::kEnded);
  // Sets Ann's score directly, with no step taken yet. `extra` marks the prize for the club's
  // place as taken, so that only the score decides whether the box has something.
  const auto boxes = [this](int score) {
    change(kAnn, [&](PlayerData&) {
      Value& fighter = server->game().secret("derbyFighter." + std::string(kAnn));
      fighter.set("score", score);
      fighter.set("steps", 0);
      fighter.set("extra", true);
    });
    return code(kArenaTakeBox, "{}");
  };
  EXPECT_EQ(boxes(4), codes::kAlreadyDone);
  EXPECT_EQ(boxes(5), 0) << "whoever has just what a step asks for has reached it";
}

TEST_F(ClubArenaTest, EachFurtherFightCostsMore) {
  beginWeek();
  // The five prices add up to 180, so 820 diamonds remain. The sixth attempt is refused because of
  // the limit, not for lack of diamonds.
  grant("IR_Diamond", 1000);
  for (const int price : {20, 20, 40, 40, 60}) {
    const std::int64_t prisms = held("IR_Diamond");
    EXPECT_EQ(code(kArenaBuyTimes, "{}"), 0);
    EXPECT_EQ(held("IR_Diamond"), prisms - price);
  }
  EXPECT_EQ(code(kArenaBuyTimes, "{}"), codes::kNoTimesLeft);
  // The day's three free fights are used first, then two of those that were bought.
  for (int i = 0; i < 5; ++i) ASSERT_EQ(fight(), 0);
  for (int day = 0; day < 2; ++day) {
    clock.advance(86400);
    // The second day must show 6 again and not 9, since unused free fights expire.
    EXPECT_EQ(arenaNow().challengeTimes, 3 + 3) << "what was paid for stays, and the day's own don't add up";
  }
}

TEST_F(ClubArenaTest, TheRewardForTheClubsPlaceIsGivenOnce) {
  beginWeek();
  ASSERT_EQ(fight(), 0);
  while (arenaNow().canTakeReward) ASSERT_EQ(code(kArenaTakeBox, "{}"), 0);
  toWeekday(7);
  // The steps of the score were emptied before Sunday, so the prize for the place is all that the
  // box still holds.
  ASSERT_TRUE(arenaNow().canTakeExtraReward);
  EXPECT_EQ(code(kArenaTakeBox, "{}"), 0);
  EXPECT_FALSE(arenaNow().canTakeExtraReward);
  EXPECT_EQ(code(kArenaTakeBox, "{}"), codes::kAlreadyDone);
  toWeekday(1);
  EXPECT_EQ(arenaNow().state, ClubArenaSeasonType::kFight);
  // Ann has taken the prize herself, so a letter would pay it a second time.
  EXPECT_EQ(lettersOf("Mail_ClubArena_Season"), 0) << "nothing was left";
}

/// A player gets the reward for the place of the club for which he has fought, even if it was closed or he has left it.
TEST_F(ClubArenaTest, PlayersAreRewardedForTheClubTheyFoughtForEvenIfItWasClosed) {
  clock.advance(90 * 86400);
  // The first round closes the club that Ann fought for, and the second leaves it open without
  // her. Going to days 7, 1 and 2 crosses a Monday even if today is Tuesday, so the club gets into
  // a league.
  for (const bool closes : {true, false}) {
    // Neighbours join until the club has enough members.
    for (const int weekday : {7, 1, 2}) toWeekday(weekday);
    ASSERT_EQ(fight(), 0);
    ASSERT_TRUE(arenaNow().canTakeReward);
    if (closes) {
      change(kAnn, [this](PlayerData&) {
        Club closing = *clubs().read(club);
        clubs().disband(closing);
      });
      // Ann has fought for the closed club, but Bob hasn't, so he is not bound to it and gets a
      // place with the neighbours at once.
      ASSERT_EQ(join(server->game().get<Neighbours>().roleId(1), kBob), 0);
      EXPECT_GT(arenaNow(kBob).clubRank, 0) << "who had not fought for it is free to fight for another";
    } else {
      for (const char* who : {kAnn, kBob}) ask(kQuitClub, "{}", who);
    }
    grant("IR_Diamond", 100);
    // The new club takes the old name. In the second round the old club still exists, and the
    // letter then calls it "Once The Wet Umbrellas".
    const Value again = Value::map({{"name", "The Wet Umbrellas"}, {"icon", "clubIcon1"}});
    const Value founded = ask(kCreateClub, again);
    ASSERT_EQ(founded["resCode"].integer(), 0);
    // The second round fights for this new club and reads it by this id.
    club = founded["data"]["club"]["clubId"].text();
    for (const int weekday : {7, 1}) toWeekday(weekday);
    const Value all = letters(kAnn);
    // A closed club has no name for the letter, so another kind of letter pays, and only one with
    // a rank is meant. If none is found, this stays null and the search for diamonds below fails.
    Value paid;
    for (const Value& letter : all.items())
      if (letter["mail"].view() == (closes ? "Mail_Task_Left" : "Mail_ClubArena_Season") &&
          letter["customData"].has("rank"))
        paid = letter;
    EXPECT_EQ(paid["customData"]["clubName"].text(), closes ? "" : "Once The Wet Umbrellas");
    EXPECT_TRUE(std::ranges::any_of(paid["rewards"].items(), [](const Value& one) {
      return one["code"].view() == "IR_Diamond";
    })) << "which only places bring";
  }
}

TEST_F(ClubArenaTest, EachPlaceBringsItsOwnReward) {
  beginWeek();
  ASSERT_EQ(fight(), 0);
  toWeekday(7);
  EXPECT_EQ(arenaNow().state, ClubArenaSeasonType::kEnded);
  const Value all = letters(kAnn);
  int paid = 0;
  for (const Value& letter : all.items()) {
    if (letter["mail"].view() != "Mail_ClubArena_Theme") continue;
    const auto place = letter["customData"]["rank"].integer();
    EXPECT_GT(place, 30) << "far from the first";
    // Finds the band whose first and last place enclose this one, both included.
    for (const std::string& id : testConfig().getKeysOfTable("RankReward")) {
      const Value& band = testConfig().getRecordById("RankReward", id);
      if (!id.starts_with("ClubArena_Theme_") || place < band["Rank"].at(0).integer() ||
          place > band["Rank"].at(1).integer())
        continue;
      EXPECT_EQ(letter["rewards"], band["Reward"]) << place;
      // Three letters must give three matches. A place without a band, or one that lies in two
      // bands, would change the number.
      ++paid;
    }
  }
  EXPECT_EQ(paid, 3);
}

TEST_F(ClubArenaTest, AWeekThatAWrongDateHasEndedGoesOn) {
  beginWeek();
  ASSERT_EQ(join(server->game().get<Neighbours>().roleId(1), kBob), 0);
  ASSERT_EQ(fight(), 0);
  // Five days after Tuesday it is Sunday and the week ends. Five days back it is Tuesday again,
  // and the same week must be open for fights.
  for (const double days : {5, -5}) {
    shiftDate(clock, days * 86400);
    EXPECT_EQ(arenaNow().state, days > 0 ? ClubArenaSeasonType::kEnded : ClubArenaSeasonType::kFight);
  }
  ASSERT_EQ(fight(0, kBob), 0);
  EXPECT_TRUE(arenaNow(kBob).canTakeReward) << "the fight counts";
  toWeekday(7);
  EXPECT_EQ(arenaNow().state, ClubArenaSeasonType::kEnded);
  // The week ends twice for Ann, but she must get three letters and not six.
  for (const char* who : {kAnn, kBob}) EXPECT_EQ(lettersOf("Mail_ClubArena_Theme", who), 3) << who;
}

TEST_F(ClubArenaTest, AWeekThatAWrongDateHasBegunTakesNobodysPlace) {
  beginWeek();
  ASSERT_EQ(join(server->game().get<Neighbours>().roleId(1), kBob), 0);
  const auto places = [&](const std::string& who) {
    std::vector<int> places;
    for (const ClubArenaThemeRecord& theme : arenaNow(who).themes) places.push_back(theme.rank);
    return places;
  };
  for (int tries = 0; tries < 3; ++tries) ASSERT_EQ(fight(), 0);
  const auto before = places(kAnn);
  // Three weeks ahead, another week has begun and Ann hasn't fought in it. Back in her own week,
  // her fights and places must be there again.
  for (const double days : {21, -21}) {
    shiftDate(clock, days * 86400);
    server->poll();
    // Only Ann asks while the date is wrong, not Bob.
    EXPECT_EQ(arenaNow().hasFought, days < 0);
  }
  EXPECT_EQ(places(kAnn), before);
  EXPECT_FALSE(arenaNow().canTakeReward) << "it came by letter";
  // The prize was sent during the jump. It must neither wait in the box again nor come by a second
  // letter.
  EXPECT_EQ(lettersOf("Mail_ClubArena_Season"), 1);
  ASSERT_EQ(fight(0, kBob), 0);
  toWeekday(7);
  for (const char* who : {kAnn, kBob}) EXPECT_EQ(lettersOf("Mail_ClubArena_Theme", who), 3) << who;
}

/// A week also ends properly when the server is off on Sunday, as a computer at home may be.
TEST_F(ClubArenaTest, AWeekIsRewardedThoughTheServerWasOffOnSunday) {
  beginWeek();
  ASSERT_EQ(fight(), 0);
  const std::size_t themes = arenaNow().themes.size();
  // The clock jumps from Tuesday to Tuesday without a poll, so the server sees neither Sunday nor
  // Monday. The next request has to find the old week decided and rewarded and the new one begun.
  clock.advance(7 * 86400);
  EXPECT_EQ(arenaNow().state, ClubArenaSeasonType::kFight) << "of the next week";
  EXPECT_EQ(lettersOf("Mail_ClubArena_Theme"), static_cast<int>(themes));
  EXPECT_EQ(lettersOf("Mail_ClubArena_Season"), 1);
  EXPECT_FALSE(arenaNow().hasFought);
}

}  // namespace
}  // namespace qel
