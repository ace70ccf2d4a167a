/*
 * Runs the server's debug operations the way the box would: an entry of the DebugEntry table gives
 * the number of the operation and the default fields, a test replaces some of them, and the
 * request goes to the server. The effects are read from the player's data, from models built on
 * it, or from the answers to ordinary requests, which shows that the game can go on from the
 * changed state. Tests of one operation often depend on the state the previous one left, so the
 * order of calls within a test matters.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "config/ConfigReader.h"
#include "protocol/arena.h"
#include "protocol/autochess.h"
#include "protocol/crossarena.h"
#include "protocol/debug.h"
#include "protocol/develop.h"
#include "protocol/friends.h"
#include "protocol/minigame.h"
#include "protocol/practice.h"
#include "protocol/rank.h"
#include "protocol/ruxfight.h"
#include "protocol/teambattle.h"
#include "protocol/tower.h"
#include "qel/gameplay/adventure/model/AdventureStage.h"
#include "qel/gameplay/practice/model/StagePractices.h"
#include "qel/gameplay/tower/model/InfiniteTower.h"
#include "server/TestServer.h"
#include "server/features/club/Clubs.h"
#include "server/features/debug/DebugOperations.h"

namespace qel {
namespace {

/// Operations of the debug box that change the player, called by the names of their entries and with the default values
/// of their fields.
class DebugCommands : public TestServer {
 protected:
  // Level and campaign open the features that the tests visit. The server refuses debug operations
  // until allow() has been called, so this comes before any entry is run.
  DebugCommands() {
    change(kAnn, [](PlayerData& data) { data.set("player.level", 40); });
    winCampaign();
    server->game().get<DebugOperations>().allow();
  }
  // Runs an entry for kAnn and returns the server's text. An operation that can't do what it was
  // asked still answers with code 0 and explains itself in that text, so tests look for "" or for
  // anything but "".
  std::string runEntry(std::string_view entry, const char* typed = "{}") {
    const Value& row = testConfig().requireRecordById("DebugEntry", entry);
    Value values = Value::map();
    // Lines of other types in the view hold no value and are left out.
    for (const Value& line : row["ViewConfig"].items())
      if (line["type"].view() == "Input") values.set(line["name"].view(), line["default"]);
    const Value changed = json(typed);
    for (const auto& [name, value] : changed.members()) {
      // Catches a misspelt field, which would otherwise leave the default in force and let the
      // test check something else than it says.
      EXPECT_TRUE(values.contains(name)) << entry << " has no field " << name;
      values.set(name, value);
    }
    // The number comes from the table, so an entry whose OpType doesn't fit the server's operation
    // fails here too.
    const Value answer = ask(protocol::debug::kDebugOperation, Value::map({{"op", row["OpType"]}, {"values", values}}));
    EXPECT_EQ(answer["resCode"].integer(), 0) << entry;
    return answer["data"]["text"].text();
  }
};

TEST_F(DebugCommands, SetTheTowerFloor) {
  const auto floor = [this] { return world().get<InfiniteTower>().getFloorLevel(); };
  runEntry("SetTowerFloor", R"({"floor": "12"})");
  EXPECT_EQ(floor(), 12);
  // From floor 12 the next guard is on 15, and the new phase begins behind him, on 16.
  runEntry("OpenNewPhase");
  EXPECT_EQ(floor(), 16) << "the next guard stands on floor 15";
  runEntry("SetYesterDayTowerFloor", R"({"floor": "44"})");
  EXPECT_EQ(world().get<InfiniteTower>().getBest(), 44);
  const std::string day = protocol::tower::kTower + ".day";
  // A visit writes the day of the climb. Without it the day would be 0 anyway and clearing it
  // would show nothing.
  ask(protocol::tower::kEnterInfiniteGame);
  EXPECT_GT(player().at(day).integer(), 0);
  runEntry("ClearTodayTowerData");
  EXPECT_EQ(player().at(day).integer(), 0) << "the next visit begins a new climb";
  // Goes further than the entry before: the whole record of the tower disappears, not just the
  // day.
  runEntry("ClearTowerData");
  EXPECT_TRUE(player().at(protocol::tower::kTower).isNull());
}

TEST_F(DebugCommands, AddAndClearAutoChessCards) {
  // Cards are kept by id and then by quality, so the sum runs over both levels.
  const auto cards = [this] {
    std::int64_t count = 0;
    for (const auto& [id, qualities] : player().at(protocol::autochess::kCards).members())
      for (const auto& [quality, held] : qualities.members()) count += held.integer();
    return count;
  };
  const std::int64_t before = cards();
  // Only the quality is typed; the card itself is the default of its field, which is why its id
  // appears in the next line.
  runEntry("AddCard", R"({"quality": "3"})");
  EXPECT_EQ(player().at(protocol::autochess::kCards + ".AutoChessH012_2.3").integer(), 1);
  runEntry("AddCards", R"({"cardAmount": "7"})");
  // The one card from above and the seven from here make eight.
  EXPECT_EQ(cards(), before + 8);
  EXPECT_EQ(runEntry("AutoChessCombat"), "0") << "nobody sits at the table";
  runEntry("AutoChessClearCards");
  EXPECT_EQ(cards(), 0);
  // An unknown card has to be answered with a reason.
  EXPECT_NE(runEntry("AddCard", R"({"cardId": "Nobody"})"), "");
}

TEST_F(DebugCommands, ClearTheRankingOfOneMiniGame) {
  // Two games, so that the test can see the second one untouched when the first is cleared.
  const std::string planeScore = protocol::minigame::kClubGames + "ClubGame_Plane.weeklyHighScore",
                    jumpScore = protocol::minigame::kClubGames + "ClubGame_Jump.weeklyHighScore";
  for (const char* who : {kAnn, kBob})
    change(who, [&](PlayerData& data) { data.set(planeScore, 900), data.set(jumpScore, 50); });
  // The default of the field chooses the game. Its scores go to 0 for both players, not just for
  // the one who asked.
  runEntry("rsetMiniGamesRank");
  for (const char* who : {kAnn, kBob}) {
    EXPECT_EQ(player(who).at(planeScore).integer(), 0);
    EXPECT_EQ(player(who).at(jumpScore).integer(), 50);
  }
  EXPECT_NE(runEntry("rsetMiniGamesRank", R"({"subId": "Chess"})"), "");
}

TEST_F(DebugCommands, MoveTheClock) {
  const std::string day = protocol::tower::kTower + ".day";
  // The time before any change, against which the moves below are measured.
  const std::int64_t began = server->game().world().serverMillis();
  ask(protocol::tower::kEnterInfiniteGame);
  // A counter that a new day sets back, used to see whether the day has really changed for the
  // player.
  change(kAnn, [](PlayerData& data) { data.set("player.friendInfo.given", 7); });
  // In whole seconds, the unit in which the entry takes its time.
  const auto ahead = [&] { return (server->game().world().serverMillis() - began) / 1000; };

  // Type 1 adds to the clock: 259200 seconds are three days of 86400.
  runEntry("changeServerTime", R"({"time": "259200", "changeType": "1"})");
  EXPECT_EQ(ahead(), 3 * 86'400);
  EXPECT_EQ(world().serverMillis(), server->game().world().serverMillis()) << "everybody's clock";
  // The new day shows in the player's data once the server has polled and the player has asked
  // again, so both come before the check.
  server->poll();
  ask(kRequestPlayerInfo);
  EXPECT_EQ(player().at("player.friendInfo.given").integer(), 0) << "it is another day";

  // Type 0 sets the clock to a point in time, given in seconds since 1970, instead of adding to
  // it.
  runEntry("changeServerTime", R"({"time": "1900000000", "changeType": "0"})");
  EXPECT_EQ(server->game().world().serverMillis() / 1000, 1'900'000'000);
  server->poll();
  ask(kRequestPlayerInfo);
  // The default values take back both changes.
  runEntry("changeServerTime");
  EXPECT_EQ(ahead(), 0) << "the real time again";
  server->poll();
  // The clock has just jumped back by years, and a player whose data was written in that future
  // must still get an answer.
  EXPECT_EQ(code(kRequestPlayerInfo, "{}"), 0);
}

TEST_F(DebugCommands, ResetAllDailyCounters) {
  // The state late in a busy day. Gifts given count up, donations count down to 0, so a reset has
  // to clear the first and fill up the second.
  change(kAnn, [](PlayerData& data) {
    data.set("player.friendInfo.given", 7);
    data.set("player.playerClub.donateCount.value", 0);
    data.set("player.tbInfo.team", Value::map({{"id", "T9"}}));
  });
  runEntry("resetAllTimes");
  EXPECT_EQ(player().at("player.friendInfo.given").integer(), 0);
  EXPECT_GT(player().at("player.playerClub.donateCount.value").integer(), 0);
  EXPECT_TRUE(player().at("player.tbInfo.team").isNull());
}

TEST_F(DebugCommands, SetAPlaceInEachArena) {
  // The 40 of the other tests isn't enough here, so the level is raised before the arenas are
  // touched.
  change(kAnn, [](PlayerData& data) { data.set("player.level", 80); });
  EXPECT_EQ(runEntry("changeMyRank", R"({"rank": "3"})"), "");
  // The index picks another arena than the default does, so both places are set before either is
  // looked at.
  EXPECT_EQ(runEntry("changeMyRank", R"({"rank": "3", "index": "2"})"), "");
  EXPECT_EQ(ask(protocol::arena::kMyRank)["data"]["rank"].integer(), 3);
  EXPECT_EQ(ask(protocol::crossarena::kCrossArenaData)["resCode"].integer(), 0);
  const Value seen = ask(protocol::arena::kArenaData)["data"];
  EXPECT_GT(seen["rivals"].size(), 0u) << "others can still be met";
  // The list counts from zero, so the third place is at 2.
  EXPECT_EQ(seen["members"].at(2)["rid"].text(), kAnn);
}

TEST_F(DebugCommands, UnlockAnyStagePoint) {
  using protocol::stage::kEnterStage;
  // kAnn has already won the campaign and has nothing left to unlock, so this needs somebody who
  // has just begun.
  const std::string newcomer = "5_1";
  // runEntry asks in the name of kAnn, so the operation is sent here by its number and for the
  // newcomer.
  const auto go = [&](const char* typed) {
    const Value values = json(typed);
    return ask(protocol::debug::kDebugOperation, Value::map({{"op", 172}, {"values", values}}),
               newcomer)["data"]["text"]
        .text();
  };
  // Unlocking a point means winning what comes before it: for M03P04 that is up to M03P03. The
  // point itself stays unwon but can be entered, and M03P05 stays locked.
  EXPECT_EQ(go(R"({"stageType": "1", "map": "3", "point": "4"})"), "");
  const auto won = [&](const char* point) { return world(newcomer).get<Stages>().isPass(point); };
  EXPECT_TRUE(won("M03P03"));
  EXPECT_FALSE(won("M03P04"));
  EXPECT_EQ(code(kEnterStage, R"({"pointId": "M03P04"})", newcomer), 0) << "and can fight there";
  EXPECT_EQ(code(kEnterStage, R"({"pointId": "M03P05"})", newcomer), protocol::develop::kLocked);
  // Choosing an earlier point must not take back later victories.
  EXPECT_EQ(go(R"({"stageType": "1", "map": "1", "point": "1"})"), "");
  EXPECT_TRUE(won("M03P03")) << "nobody loses a victory";

  // Points of the other types depend on other chapters, so the operation has to win those too:
  // E04P02 needs M04P08, the end of its campaign chapter.
  EXPECT_EQ(go(R"({"stageType": "2", "map": "4", "point": "2"})"), "");
  EXPECT_TRUE(won("M04P08")) << "a gala follows its chapter";
  EXPECT_EQ(code(kEnterStage, R"({"pointId": "E04P02"})", newcomer), 0);
  // Here the last point of the map before, H01P03, has to be won.
  EXPECT_EQ(go(R"({"stageType": "3", "map": "2", "point": "1"})"), "");
  EXPECT_TRUE(won("H01P03"));
  EXPECT_EQ(go(R"({"stageType": "4", "map": "2", "point": "1"})"), "");
  // An empty reason means that the point is open.
  EXPECT_EQ(AdventureStage(world(newcomer)).whyClosed("AM034P01"), "");
  // A map that doesn't exist and empty fields must both be answered with a reason.
  EXPECT_NE(go(R"({"stageType": "1", "map": "99", "point": "1"})"), "");
  EXPECT_NE(go(R"({"stageType": "", "map": "", "point": ""})"), "");
}

TEST_F(DebugCommands, RefillBoxesThatWereTaken) {
  const auto& points = testConfig().getKeysOfTable("StagePoint");
  // Looks for a point with a box in the tables instead of naming one, so the test outlives changes
  // to the stages. Points that Stages doesn't know are passed over.
  const auto boxed = std::ranges::find_if(points, [this](const std::string& id) {
    const BaseStagePoint* point = world().get<Stages>().getPointById(id);
    return point && point->getBox() && point->getBox()->getBoxType() == StageElementType::kBox;
  });
  ASSERT_NE(boxed, points.end());
  const Value which = Value::map({{"pointId", *boxed}});
  // Makes the box ready to be taken, without the player having to earn it.
  change(kAnn, [&](PlayerData& data) {
    const std::string map = data.world().get<Stages>().getPointById(*boxed)->getOwner().getId();
    data.set(protocol::stage::pointPath(map, *boxed, "boxReward.status"), static_cast<int>(StageBoxState::kCanReceive));
  });
  EXPECT_EQ(code(protocol::stage::kObtainBoxReward, which), 0);
  // The second attempt must fail, or the success after the reset would prove nothing.
  EXPECT_NE(code(protocol::stage::kObtainBoxReward, which), 0);
  runEntry("ResetCheckPointEggs");
  EXPECT_EQ(code(protocol::stage::kObtainBoxReward, which), 0);
}

TEST_F(DebugCommands, PassAndResetPracticePoints) {
  const auto lesson = [this](const char* id) { return world().get<StagePractices>().getPointById(id); };
  // Passes the lessons up to the third; the fourth opens but counts as not passed.
  runEntry("oneKeyStagePracticePass", R"({"mapId": "1", "pointId": "3"})");
  EXPECT_TRUE(lesson("PM01P03")->getPassed());
  EXPECT_FALSE(lesson("PM01P04")->getPassed());
  EXPECT_FALSE(lesson("PM01P04")->isLock()) << "the next one is open";
  // A lesson passed by the debug box has to give its reward like one that was really played.
  EXPECT_EQ(code(protocol::practice::kGetPracticeReward, R"({"pointId": "PM01P03", "kind": "firstPassReward"})"), 0);
  EXPECT_NE(runEntry("passKeyStagePracticeWithStar", R"({"mapId": "1", "pointId": "8"})"), "") << "that one is locked";
  // Back to the beginning: just the first lesson is open again, and the third is locked as well as
  // unpassed.
  runEntry("rsetStagePractice");
  EXPECT_FALSE(lesson("PM01P03")->getPassed());
  EXPECT_TRUE(lesson("PM01P03")->isLock());
  EXPECT_FALSE(lesson("PM01P01")->isLock());
  // The whole map, including lesson 8, which was refused above while it was locked.
  runEntry("PassAllMapFullStar", R"({"mapId": "1"})");
  EXPECT_TRUE(lesson("PM01P08")->getPassed());
}

TEST_F(DebugCommands, AddAndRemoveFriends) {
  const auto friends = [this] { return ask(protocol::friends::kFriendList)["data"]; };
  // More than fit, to see that the limit of 60 holds for the debug box too.
  runEntry("AddFriends", R"({"count": "500"})");
  EXPECT_EQ(friends()["friends"].size(), 60u) << "as many as anybody may have";
  // Empties the full list, so that the four friends added next have room.
  runEntry("ClearFriends");
  EXPECT_EQ(friends()["friends"].size(), 0u);
  runEntry("AddFriends", R"({"count": "4"})");
  runEntry("AddApplyFriends", R"({"count": "3", "uid": "100"})");
  runEntry("AddFriendsGift", R"({"count": "2"})");
  // Of the four friends, two get a gift, so the count shows that the others have none.
  std::int64_t gifts = 0;
  const Value all = friends();
  for (const Value& one : all["friends"].items()) gifts += one["canReceive"].present();
  EXPECT_EQ(gifts, 2);
  EXPECT_EQ(friends()["applies"].size(), 3u);
  // The made-up applicants have to be real enough for the server to accept one as a friend.
  const Value asking = friends()["applies"].at(0)["rid"];
  EXPECT_EQ(code(protocol::friends::kAnswerApply, Value::map({{"rid", asking}, {"yes", true}})), 0);
}

/// The debug box also changes the team while it fights.
TEST_F(DebugCommands, ChangeTheMembersOfATeamBattle) {
  using namespace protocol::teambattle;
  // Asks for the data anew at each call, since the team changes and vanishes during the test.
  const auto team = [this] { return player().at("player.tbInfo.team"); };
  EXPECT_NE(runEntry("AddTBTeamMember"), "") << "without a team";
  ASSERT_EQ(code(kCreateTeam, R"({"rivalId": "TB_1"})"), 0);
  // Places are kept as texts, so the member at 3 is found under "3".
  EXPECT_EQ(runEntry("AddTBTeamMember", R"({"heroId": "H012", "pos": "3"})"), "");
  EXPECT_EQ(team()["players"]["3"]["heroId"].text(), "H012");
  EXPECT_NE(runEntry("AddTBTeamMember", R"({"heroId": "H012", "pos": "4"})"), "") << "nobody comes twice";

  // The fight begins before members are removed, so that its end can be reported for a team that
  // no longer exists.
  const Value battle = ask(kEnterTeamBattle, R"({"places": {}})")["data"];
  ASSERT_TRUE(battle.has("logicSeed"));
  const Value lost = Value::map({{"battle", battle["logicSeed"]}, {"resultData", Value::map()}});
  EXPECT_EQ(runEntry("DeleteTBTeamMember", R"({"pos": "3"})"), "");
  EXPECT_FALSE(team()["players"].has("3"));
  // The maker holds place 1, and without him the whole team is dissolved.
  EXPECT_EQ(runEntry("DeleteTBTeamMember", R"({"pos": "1"})"), "") << "the maker himself";
  EXPECT_TRUE(team().isNull());
  // The client still reports the end of its battle. Which answer it gets is left open, but the
  // missing team must not end in a server error.
  const int told = code(kFinishTeamBattle, lost);
  EXPECT_NE(told, GS_SERVER_ERROR);

  // Afterwards a new team must be possible, here with the player as its sole member. The same is
  // tried again after the server's state is cleared.
  ASSERT_EQ(code(kQuickJoin, R"({"rivalId": "TB_1"})"), 0);
  EXPECT_EQ(team()["players"].size(), 1u);
  runEntry("ClearServerTBStatus");
  EXPECT_TRUE(team().isNull());
  EXPECT_EQ(code(kCreateTeam, R"({"rivalId": "TB_1"})"), 0);
}

TEST_F(DebugCommands, PlayAWholeRuxFightTournament) {
  // Five more heroes, given before the player applies for the tournament.
  change(kAnn, [](PlayerData& data) {
    for (const char* hero : {"H007", "H008", "H009", "H011", "H012"})
      give(data, Value::list({Value::map({{"type", 3}, {"code", hero}, {"amount", 1}})}));
  });
  runEntry("InitRuxFight");
  // The same entry fails before the application and works after it, so the order of these lines is
  // the point.
  EXPECT_NE(runEntry("FirstBye"), "") << "whoever is not on the list meets nobody";
  ASSERT_EQ(code(protocol::ruxfight::kApply, "{}"), 0);
  EXPECT_EQ(runEntry("FirstBye"), "");
  EXPECT_EQ(runEntry("RuxPlayerRankAddData", R"({"count": "5", "min": "10", "max": "20"})"), "");
  EXPECT_EQ(runEntry("JumpToFinalBattle"), "");
  // The free round counts as won, with result 1, but no fight took place and so there is no
  // report.
  const Value first = ask(protocol::ruxfight::kEnter)["data"]["rivals"]["1"];
  EXPECT_EQ(first["result"].integer(), 1);
  EXPECT_EQ(first["reportKey"].text(), "") << "nobody came, so there is nothing to watch";
  // After the jump the tournament stands at round 11 of 13, and the text of the state has to say
  // so.
  EXPECT_NE(runEntry("CheckBattleState").find("Round 11 of 13"), std::string::npos) << runEntry("CheckBattleState");
  // Works with points, which no longer matter in the final rounds, so it has to decline.
  EXPECT_NE(runEntry("CheatRuxFight"), "") << "by now points decide nothing";
  EXPECT_EQ(runEntry("AutoChallenge", R"({"mode": "1"})"), "");
  EXPECT_NE(runEntry("CheckBattleState").find("over"), std::string::npos);
  const auto rows = ask(protocol::rank::kRankData, R"({"type": 16, "start": 1, "end": 64})")["data"]["rows"];
  // A set drops repeated ids, so it is smaller than the list if somebody is ranked twice.
  std::set<std::string> everybody;
  for (const Value& row : rows.items()) everybody.insert(row["rid"].text());
  EXPECT_EQ(everybody.size(), rows.size()) << "each of them once";
  EXPECT_TRUE(everybody.contains(kAnn));
}

}  // namespace
}  // namespace qel
