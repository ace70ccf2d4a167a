// Team battles: four players bring a hero each, fight side by side, and open a box each.
#include <gtest/gtest.h>

#include <set>
#include <utility>

#include "TestServer.h"
#include "config/ConfigReader.h"
#include "protocol/chat.h"
#include "protocol/develop.h"
#include "protocol/mailbox.h"
#include "protocol/teambattle.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/extensions/BossBattle.h"
#include "qel/gameplay/teambattle/model/TeamBattle.h"
#include "server/features/chat/ChatHall.h"

namespace qel {
namespace {

using namespace protocol::teambattle;
namespace codes = protocol::develop;

// Fixture that plays both sides of a team battle: requests go through code() and ask(), the tests'
// own clock moves time forward, and team() reads the resulting state for the checks. fight() runs
// a whole battle locally between the enter and the finish request.
class TeamBattleTest : public TestServer {
 protected:
  // Ann and Bob get the same five heroes, so a hero that one of them has lent is one the other
  // could choose as well. The tests on taken heroes rely on this overlap.
  TeamBattleTest() {
    for (const char* who : {kAnn, kBob})
      change(who, [](PlayerData& data) {
        data.set("player.level", 25);
        for (const char* hero : {"H002", "H014", "H009", "H026", "H015"})
          data.set(codes::heroPath(hero), json(R"({"level": 25, "quality": 30, "star": 2})"));
      });
  }
  // Built anew on each call, so a check reads the world as the last request left it.
  TeamBattle team(const std::string& who = kAnn) { return TeamBattle(world(who)); }
  /// Lets time pass on the server, in which neighbours join and play.
  void pass(double seconds) {
    // Time moves in steps of two seconds with a request after each, since a single large jump
    // would be followed by only one update. An odd length is rounded up: 5 takes three steps and
    // lasts 6 seconds.
    for (double done = 0; done < seconds; done += 2) {
      clock.advance(2);
      // The server brings the state up to date when somebody asks for it.
      ask(kInviteList);
    }
  }
  // Enters, simulates and reports one battle for a player and returns the reply to the report. The
  // optional callback runs after the simulation but before the report, so a test can change the
  // world while the battle is still open.
  Value fight(const std::string& who = kAnn, const std::function<void()>& meanwhile = {}) {
    const Value battle = ask(kEnterTeamBattle, Value::map({{"places", Value::map()}}), who)["data"];
    // Empty places in the team bring no fighter: with one place still open, three stand in the
    // first wave.
    EXPECT_EQ(battle["playerData"]["waves"].at(0)["formation"].size(),
              4u - static_cast<std::size_t>(team(who).getTeamShortNums()));
    // The simulation must start from the seeds that the server handed out. The logic seed also
    // names the battle in the finish request below.
    const BattleSeeds seeds{battle["logicSeed"].integer(), battle["dataSeed"].integer()};
    BattleSession session(teamBattle(world(who), battle["stage"], battle["playerData"]), seeds,
                          BattleSession::Sends::Inputs);
    BattleInput autoPlay{who, "Auto"};
    autoPlay.on = true;
    session.simulator().input(autoPlay);
    session.simulator().run();
    if (meanwhile) meanwhile();
    return ask(kFinishTeamBattle, Value::map({{"battle", seeds.logic}, {"resultData", session.resultSummary()}}), who);
  }
};

TEST_F(TeamBattleTest, RivalsGrowWithTheTeam) {
  // An attack that differs from the hit points in this row shows that each value is scaled by
  // itself. Halfway between the lowest row's 1 and this 1999 lies the 1000 expected below.
  const ChangedFields odd("RobotAttr", "1000000", "Attack", 1999);
  const FighterScale between = robotScale(world(), 500'500), below = robotScale(world(), 10);
  EXPECT_DOUBLE_EQ(between.hp, 500.5);
  EXPECT_DOUBLE_EQ(between.attack, 1000);
  EXPECT_DOUBLE_EQ(below.attack, 1) << "the lowest row holds for whoever is weaker";
  // Above this row the values stay as they are; nothing is extrapolated.
  EXPECT_DOUBLE_EQ(robotScale(world(), 2e6).attack, 1999);
}

TEST_F(TeamBattleTest, NeighboursBringTheRolesThatAreMissing) {
  EXPECT_EQ(code(kCreateTeam, R"({"rivalId": "TB_4"})"), codes::kConditionMissing) << "nobody here knows that one";
  EXPECT_EQ(code(kCreateTeam, R"({"rivalId": "TB_1"})"), 0);
  EXPECT_EQ(code(kCreateTeam, R"({"rivalId": "TB_1"})"), codes::kAlreadyDone);
  EXPECT_EQ(team().getTeamShortNums(), 3);
  pass(6);
  EXPECT_EQ(team().getTeamShortNums(), 3) << "people have some seconds to come first";
  pass(30);
  EXPECT_EQ(team().getTeamShortNums(), 0);
  // Sets drop duplicates, so four entries after four places mean that no hero and no buff occurs
  // twice.
  std::set<std::string> heroes, buffs;
  for (int slot = 1; slot <= 4; ++slot) {
    heroes.insert(team().getPlayerByIndex(slot).heroId);
    buffs.insert(team().getPlayerByIndex(slot).buffId);
  }
  EXPECT_EQ(heroes.size(), 4u);
  EXPECT_EQ(buffs.size(), 4u);
  for (const std::string_view type : {HeroType::kTank, HeroType::kDPS, HeroType::kGank})
    EXPECT_TRUE(team().isHasHeroForType(type)) << type;
  EXPECT_EQ(code(kSelectBuff, Value::map({{"buffId", team().getPlayerByIndex(2).buffId}})), kTaken);
  EXPECT_EQ(code(kSelectBuff, R"({"buffId": "SK_TeamBattle_6"})"), 0) << "nobody has that one";
  EXPECT_EQ(code(kInvite, R"({"rid": "n1_1"})"), kTeamFull);
}

TEST_F(TeamBattleTest, NeighboursMakeRoomForPlayersUntilTheyHaveFought) {
  // After 40 seconds a neighbour still gives way to Bob; after 240 the neighbours have fought and
  // the team counts as full.
  for (const auto& [seconds, expected] : {std::pair{40, 0}, {240, kTeamFull}}) {
    EXPECT_EQ(code(kCreateTeam, R"({"rivalId": "TB_1"})"), 0);
    pass(seconds);
    ASSERT_EQ(team().getTeamShortNums(), 0);
    EXPECT_EQ(code(kJoinTeam, Value::map({{"teamId", team().getTeamId()}}), kBob), expected) << seconds;
    // A lookup for somebody outside the team yields an entry with an empty rid, which is what the
    // second round expects.
    EXPECT_EQ(team().getPlayerByRid(kBob).rid.empty(), expected != 0);
    // Bob took over a neighbour's place, so the team is neither larger nor short of anyone.
    EXPECT_EQ(team().getTeamShortNums(), 0);
    // The result is ignored, because in the second round Bob never got in and has no team to
    // leave.
    code(kLeaveTeam, "{}", kBob);
    pass(seconds);
    // This succeeds in both rounds, but in the second one Bob ends up in a team other than Ann's.
    EXPECT_EQ(code(kQuickJoin, R"({"rivalId": "TB_1"})", kBob), 0);
    EXPECT_EQ(team().getPlayerByRid(kBob).rid.empty(), expected != 0) << "any team with room will do";
    // Both must be without a team before the next round, or creating one would be refused as
    // already done.
    for (const char* who : {kAnn, kBob}) code(kLeaveTeam, "{}", who);
  }
}

TEST_F(TeamBattleTest, NeighboursJoinEvenOnAServerWithManyPlayers) {
  // Fourteen more players, 3_1 to 16_1, are more than the twelve entries of the invite list, yet
  // none of them may crowd out the neighbours.
  for (int number = 3; number < 17; ++number)
    change(std::to_string(number) + "_1", [](PlayerData& data) {
      data.set("player.level", 25);
      data.set("player.topHeroesCombat", 5000);
    });
  EXPECT_EQ(code(kCreateTeam, R"({"rivalId": "TB_1"})"), 0);
  const Value players = ask(kInviteList)["data"]["players"];
  EXPECT_EQ(players.size(), 12u);
  for (const Value& one : players.items()) EXPECT_TRUE(one["paper"].boolean()) << "all others are away";
  pass(40);
  EXPECT_EQ(team().getTeamShortNums(), 0);
}

TEST_F(TeamBattleTest, APlayerWhoJoinsWhileHeroesArePlacedFightsToo) {
  EXPECT_EQ(code(kQuickJoin, R"({"rivalId": "TB_1"})"), 0);
  EXPECT_EQ(code(kQuickJoin, R"({"rivalId": "TB_1"})", kBob), 0);
  // Returns the distinct cells of the first wave. Two fighters on one cell would count once, and a
  // refused request gives an empty set.
  const auto cells = [&](const char* places) {
    std::set<std::int64_t> found;
    const Value battle = ask(kEnterTeamBattle, places)["data"];
    for (const Value& one : battle["playerData"]["waves"].at(0)["formation"].items())
      found.insert(one["pos"].integer());
    return found;
  };
  for (int cell = 1; cell <= 6; ++cell) {
    // Only the first place is given a cell, for example {"places": {"1": 4}}, so the server has to
    // find a free one for Bob.
    const auto found = cells(("{\"places\": {\"1\": " + std::to_string(cell) + "}}").c_str());
    EXPECT_EQ(found.size(), 2u) << "Bob has a place of his own";
    EXPECT_TRUE(found.contains(cell)) << "and Ann the one that she chose";
  }
  EXPECT_TRUE(cells(R"({"places": {"1": 4, "2": 4}})").empty()) << "two can't share one";
}

TEST_F(TeamBattleTest, AClosedTeamIsNotEnteredByItsId) {
  EXPECT_EQ(code(kCreateTeam, R"({"rivalId": "TB_1"})"), 0);
  const Value id = Value::map({{"teamId", team().getTeamId()}});
  EXPECT_EQ(code(kForbidQuickJoin, R"({"forbid": 1})"), 0);
  EXPECT_EQ(code(kJoinTeam, id, kBob), kNotInvited);
  EXPECT_EQ(code(kQuickJoin, R"({"rivalId": "TB_1"})", kBob), 0);
  EXPECT_NE(team(kBob).getTeamId(), team().getTeamId()) << "nor by chance";
  // Quick join has put Bob into a team of his own, which he leaves before he tries Ann's again.
  EXPECT_EQ(code(kLeaveTeam, "{}", kBob), 0);
  EXPECT_EQ(code(kForbidQuickJoin, R"({"forbid": 0})"), 0);
  EXPECT_EQ(code(kJoinTeam, id, kBob), 0);
}

TEST_F(TeamBattleTest, ThreeWonFightsOpenOneOfFourBoxes) {
  EXPECT_EQ(code(kCreateTeam, R"({"rivalId": "TB_1"})"), 0);
  // Waits in small steps until a single place is free, for at most 40 seconds. One long wait would
  // let neighbours fill the team before Bob comes.
  for (int looks = 0; looks < 20 && team().getTeamShortNums() > 1; ++looks) pass(2);
  EXPECT_EQ(code(kQuickJoin, R"({"rivalId": "TB_1"})", kBob), 0);
  ASSERT_EQ(team().getPlayerByIndex(4).rid, kBob);
  EXPECT_EQ(code(kOpenTeamBox, R"({"index": 1})"), codes::kConditionMissing);
  for (int won = 1; won <= 3; ++won) EXPECT_EQ(fight()["data"]["passStages"].integer(), won);
  EXPECT_EQ(code(kEnterTeamBattle, R"({"places": {}})"), codes::kAlreadyDone);
  EXPECT_EQ(code(kLeaveTeam, "{}"), codes::kConditionMissing) << "not after the first fight";
  const std::string met = "TBC_" + team().getPlayerByIndex(3).heroId;
  EXPECT_EQ(TeamBattleCollect(world(), met).getCount(), 3) << "side by side three times";
  EXPECT_EQ(code(kGetCollectReward, Value::map({{"id", met}})), 0);
  EXPECT_EQ(code(kGetCollectReward, Value::map({{"id", met}})), codes::kConditionMissing) << "the next needs five";

  // Counts the boxes that carry the rid of whoever opened them, from 0 to 4.
  const auto open = [&] {
    int boxes = 0;
    for (int index = 1; index <= 4; ++index) boxes += !team().getTeamBoxGetInfo(index).rid.empty();
    return boxes;
  };
  pass(300);
  EXPECT_EQ(open(), 0) << "the others are done, and leave her the choice";
  EXPECT_EQ(code(kOpenTeamBox, R"({"index": 3})"), 0);
  EXPECT_TRUE(team().hasOpenBox());
  // Wins are counted per player: Bob starts again at 1 although Ann has finished her three.
  for (int won = 1; won <= 3; ++won) EXPECT_EQ(fight(kBob)["data"]["passStages"].integer(), won) << "in the last place";
  EXPECT_EQ(code(kOpenTeamBox, R"({"index": 3})", kBob), kTaken) << "it stays hers";
  EXPECT_EQ(code(kOpenTeamBox, R"({"index": 2})", kBob), 0);
  // With Ann's and Bob's boxes chosen, the neighbours take the remaining two.
  pass(20);
  EXPECT_EQ(open(), 4);
  EXPECT_EQ(code(kOpenTeamBox, R"({"index": 1})"), codes::kAlreadyDone);
  clock.advance(86400);
  ask(kRequestPlayerInfo);
  EXPECT_EQ(writeJson(ask(protocol::mailbox::kAllMails)).find("Mail_TeamBattle"), std::string::npos) << "she has hers";
}

TEST_F(TeamBattleTest, AFightDuringWhichANewDayBeginsCountsForYesterday) {
  EXPECT_EQ(code(kCreateTeam, R"({"rivalId": "TB_1"})"), 0);
  pass(40);
  // Read in advance, because the team is gone once the last fight has been reported.
  const std::string met = "TBC_" + team().getPlayerByIndex(3).heroId;
  const auto letters = [this] { return ask(protocol::mailbox::kAllMails)["data"]["mails"].size(); };
  for (int won = 1; won <= 2; ++won) fight();
  std::size_t before = 0;
  const Value last = fight(kAnn, [&] {
    clock.advance(86400);
    // With this request the player's new day begins.
    ask(kRequestPlayerInfo);
    // Counted after the new day has begun, so that letters which came with it aren't mistaken for
    // the one with the box.
    before = letters();
  });
  EXPECT_EQ(last["data"]["passStages"].integer(), 3) << writeJson(last);
  EXPECT_TRUE(last["data"]["parted"].boolean());
  EXPECT_FALSE(team().isHasJoinTeam());
  EXPECT_EQ(TeamBattleCollect(world(), met).getCount(), 3);
  EXPECT_EQ(letters(), before + 1) << "the box comes by mail";
}

TEST_F(TeamBattleTest, PeopleFindEachOtherAndShareOneTeam) {
  EXPECT_EQ(code(kQuickJoin, R"({"rivalId": "TB_1"})"), 0);
  EXPECT_EQ(code(kQuickJoin, R"({"rivalId": "TB_1"})", kBob), 0);
  EXPECT_EQ(team(kBob).getCaptainId(), kAnn);
  EXPECT_EQ(team().getPlayerByRid(kBob).rid, kBob) << "Ann sees him, too";
  EXPECT_EQ(code(kForbidQuickJoin, R"({"forbid": 1})", kBob), codes::kBadRequest) << "only the captain";
  const std::string lent = team().own().heroId;
  EXPECT_EQ(code(kSelectHero, Value::map({{"heroId", lent}}), kBob), kTaken);
  // When the captain leaves, the team lives on: Bob takes over, and the hero Ann lent is free for
  // him to choose.
  EXPECT_EQ(code(kLeaveTeam, "{}"), 0);
  EXPECT_FALSE(team().isHasJoinTeam());
  EXPECT_EQ(team(kBob).getCaptainId(), kBob);
  EXPECT_EQ(code(kSelectHero, Value::map({{"heroId", lent}}), kBob), 0);
}

TEST_F(TeamBattleTest, NobodyJoinsATeamOfYesterday) {
  EXPECT_EQ(code(kCreateTeam, R"({"rivalId": "TB_1"})"), 0);
  // The id is noted while the team is still today's, so that Bob can try it on the next day.
  const std::string old = player().at("player.tbInfo.team.id").text();
  clock.advance(86400);
  EXPECT_EQ(code(kJoinTeam, Value::map({{"teamId", old}}), kBob), codes::kConditionMissing);
  EXPECT_EQ(code(kQuickJoin, R"({"rivalId": "TB_1"})", kBob), 0);
  EXPECT_EQ(team(kBob).getCaptainId(), kBob);
}

TEST_F(TeamBattleTest, TheChatOfATeamIsDeletedWithIt) {
  const auto& hall = server->game().get<ChatHall>();
  // Creates a team, posts one message in its room and returns both room and message number, so the
  // message can still be looked up when the team is gone.
  const auto talk = [&] {
    EXPECT_EQ(code(kCreateTeam, R"({"rivalId": "TB_1"})"), 0);
    const ChatHall::Room room{protocol::chat::ChatRoomType::kTeam, team().getTeamId()};
    std::int64_t said = 0;
    change(kAnn, [&](PlayerData&) { said = server->game().get<ChatHall>().post(room, Value::map()); });
    EXPECT_TRUE(hall.find(room, said).isMap());
    return std::pair(room, said);
  };
  const auto [left, farewell] = talk();
  EXPECT_EQ(code(kLeaveTeam, "{}"), 0);
  const auto [old, last] = talk();
  EXPECT_TRUE(hall.find(left, farewell).isNull());
  clock.advance(86400);
  // Here Ann's team ends with the day instead of by leaving. The request comes from Bob, so her
  // old chat goes without her doing anything.
  EXPECT_EQ(code(kCreateTeam, R"({"rivalId": "TB_1"})", kBob), 0);
  EXPECT_TRUE(hall.find(old, last).isNull());
}

}  // namespace
}  // namespace qel
