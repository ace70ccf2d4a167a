// Operations of the debug box for activities and minigames.
#include <gtest/gtest.h>

#include "protocol/debug.h"
#include "protocol/rank.h"
#include "qel/gameplay/activity/model/BattleValueActivity.h"
#include "qel/gameplay/activity/model/DiamondBowlActivity.h"
#include "qel/gameplay/activity/model/InvitationActivity.h"
#include "qel/gameplay/activity/model/MedalActivity.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/activity/model/PotentialTreasureActivity.h"
#include "qel/gameplay/activity/model/RankActivity.h"
#include "qel/gameplay/activity/model/StageActivity.h"
#include "qel/gameplay/recruit/model/LimitRecruitActivity.h"
#include "server/features/debug/DebugOperations.h"
#include "support/ActivityPlayer.h"

namespace qel {
namespace {

// A player with one activity, on a server that accepts debug operations. Operations go out as
// ordinary requests, and the tests then read the outcome from the models of the client, so they
// also cover how a change reaches the player.
struct DebugPlayer : ActivityPlayer {
  // The permission is given while the server is being set up, before a test can send its first
  // operation.
  explicit DebugPlayer(const char* activity)
      : ActivityPlayer(activity, 0, {.server = [](Server& server) { server.get<DebugOperations>().allow(); }}) {}

  /// Runs an operation with texts in its fields. Returns what the server answers.
  std::string runOperation(int operation,
                           std::initializer_list<std::pair<std::string_view, std::string_view>> typed = {}) {
    // Numbers are sent as texts too, just as they would come from the fields of the debug box.
    Value values = Value::map();
    for (const auto& [name, text] : typed) values.set(name, text);
    // An empty answer means accepted with nothing to tell. Comparing with "" therefore checks for
    // success and silence at once, while "not empty" is met by a refusal as well as by a message.
    const Value answer = server().request(client().roleId(), protocol::debug::kDebugOperation,
                                          Value::map({{"op", operation}, {"values", values}}));
    return answer["resCode"].integer() == GS_SUCCESS ? answer["data"]["text"].text() : "refused";
  }
  /// How many players a ranking has.
  std::int64_t rankedPlayers(int type, std::string_view part = {}) {
    // The count comes from "total", not from the number of rows sent. The part names the activity
    // whose ranking is meant, as minigames share one type.
    return server()
        .request(client().roleId(), protocol::rank::kSubRankData,
                 Value::map({{"type", type}, {"subId", part}, {"start", 1}, {"end", 20}}))["data"]["total"]
        .integer();
  }
};

// Each block makes a new player for its activity, so no block depends on what another one has left
// behind.
TEST(DebugOperations, SetTheScoresOfActivities) {
  DebugPlayer encore("Act_Encore");
  EXPECT_EQ(encore.runOperation(561, {{"score", "30"}}), "");
  EXPECT_EQ(encore.activity<StageActivity>().getScore(), 30);
  EXPECT_NE(encore.runOperation(562, {{"totalSpentAmount", "1000"}}), "") << "no bowl stands there this week";

  DebugPlayer bowl("Act_Bowl");
  EXPECT_EQ(bowl.runOperation(562, {{"totalSpentAmount", "1000"}}), "");
  EXPECT_EQ(bowl.activity<DiamondBowlActivity>().getConsumeAmount(), 1000);
  EXPECT_GT(bowl.activity<DiamondBowlActivity>().getSaveAmount(), 0);

  DebugPlayer medal("ActivityMedal_0801");
  // The level is read first because the gain is what counts: 640 points have to bring ten levels,
  // 64 for each on average.
  const int level = medal.activity<MedalActivity>().getLevel();
  EXPECT_EQ(medal.runOperation(565, {{"exp", "640"}}), "");
  EXPECT_EQ(medal.activity<MedalActivity>().getLevel(), level + 10);
  // Written straight into the player's data, so that reset type 0 has a master medal to take away.
  // Of type 1 just the acceptance is checked.
  medal.player().set("player.activities.activityMap.ActivityMedal_0801.isMaster", true);
  EXPECT_EQ(medal.runOperation(567, {{"resetType", "0"}}), "");
  EXPECT_FALSE(medal.activity<MedalActivity>().getIsBuyMasterMedal());
  EXPECT_EQ(medal.runOperation(567, {{"resetType", "1"}}), "");

  DebugPlayer friends("Act_Invite");
  EXPECT_EQ(friends.runOperation(751, {{"activityId", "Act_Invite"}, {"valueToAdd", "2"}}), "");
  EXPECT_EQ(friends.activity<InvitationActivity>().getFriends(), 2);

  DebugPlayer stones("DrawCard_Potential");
  // Uses up the free draw first. getFreeDrawTimes counts draws taken, so it goes to 1 here and has
  // to be back at 0 after the reset.
  EXPECT_TRUE(stones.isGranted(101, Value::map({{"drawType", 0}})));
  EXPECT_EQ(stones.activity<PotentialTreasureActivity>().getFreeDrawTimes(), 1);
  EXPECT_EQ(stones.runOperation(566, {{"reset", "0"}}), "");
  EXPECT_EQ(stones.activity<PotentialTreasureActivity>().getFreeDrawTimes(), 0);
  EXPECT_TRUE(stones.activity<PotentialTreasureActivity>().isFreeReady());

  EXPECT_EQ(stones.runOperation(372), "");
  EXPECT_EQ(stones.activity<PotentialTreasureActivity>().getDrawNotObtainType(),
            PotentialTreasureActivity::Pending::kNone)
      << "all begins anew";
}

TEST(DebugOperations, FillRankingsWithNeighbours) {
  DebugPlayer casting("Act_LimitRecruit");
  EXPECT_EQ(casting.runOperation(373, {{"count", "10"}, {"score", "250"}}), "");
  EXPECT_EQ(casting.activity<LimitRecruitActivity>().getRankList().front().value, 250);

  DebugPlayer strongest("Act_Strongest");
  // The place is checked while the player is alone. Without that 1 as a start, the later check
  // couldn't show that the seven newcomers pushed the player down.
  EXPECT_EQ(strongest.runOperation(376), "");
  EXPECT_EQ(strongest.activity<BattleValueActivity>().getCurRank(), 1) << "nobody else is there";
  EXPECT_EQ(strongest.runOperation(375, {{"count", "7"}, {"score", "90000000"}}), "");
  EXPECT_GT(strongest.activity<BattleValueActivity>().getCurRank(), 1);

  DebugPlayer stars("Act_Rank_Star");
  EXPECT_EQ(stars.runOperation(380, {{"rankType", "41"}, {"count", "3"}, {"score", "9"}}), "");

  DebugPlayer run("Act_Sarvik");
  // The three minigames below have rankings of the same type, told apart by the activity's id.
  // Different counts, 4, 5 and 6, show that each operation fills the one that is meant.
  const int board = protocol::rank::kMiniGame;
  // No activity is named here, and the ranking that grows is that of the player's own, Act_Sarvik.
  // Operation 568 below names another one.
  EXPECT_EQ(run.runOperation(563, {{"count", "4"}, {"score", "3000"}}), "");
  EXPECT_EQ(run.rankedPlayers(board, "Act_Sarvik"), 4);
  EXPECT_EQ(run.runOperation(568, {{"count", "5"}, {"score", "3000"}, {"activityId", "Act_Hoops"}}), "");
  EXPECT_EQ(run.rankedPlayers(board, "Act_Hoops"), 5);
  // The rank type is typed as a bare 33, yet the result is read through kMiniGame, so this also
  // fails if the two part.
  EXPECT_EQ(
      run.runOperation(413, {{"count", "6"}, {"rankType", "33"}, {"subId", "Act_Darts"}, {"max", "100"}, {"min", "1"}}),
      "");
  EXPECT_EQ(run.rankedPlayers(board, "Act_Darts"), 6);
  EXPECT_EQ(run.runOperation(414, {{"rankType", "33"}, {"subId", "Act_Darts"}}), "");
  EXPECT_EQ(run.rankedPlayers(board, "Act_Darts"), 0);
  // A type without a ranking has to be answered with something, not passed over in silence.
  EXPECT_NE(run.runOperation(414, {{"rankType", "99"}, {"subId", ""}}), "");
  // Set to 0 first, so that the 3 after the operation can't have been there before.
  run.player().set("player.activities.activityMap.Act_Sarvik.curTimes", 0);
  EXPECT_EQ(run.runOperation(564), "");
  EXPECT_EQ(run.activity<MiniGameActivity>().getCurTimes(), 3);
}

}  // namespace
}  // namespace qel
