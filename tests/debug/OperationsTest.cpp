#include <algorithm>

#include "config/ConfigReader.h"
#include "protocol/autochess.h"
#include "protocol/debug.h"
#include "protocol/minigame.h"
#include "protocol/tower.h"
#include "qel/gameplay/tower/model/InfiniteTower.h"
#include "server/TestServer.h"
#include "server/features/club/Clubs.h"
#include "server/features/debug/DebugOperations.h"

namespace qel {
namespace {

/// What makers do to themselves, by the names of the entries in the debug box and with what stands in its fields.
class Makers : public TestServer {
 protected:
  Makers() {
    change(kAnn, [](PlayerData& data) { data.set("player.level", 40); });
    winCampaign();
    server->game().get<DebugOperations>().allow();
  }
  std::string fire(std::string_view entry, const char* typed = "{}") {
    const Value& row = testConfig().requireRecordById("DebugEntry", entry);
    Value values = Value::map();
    for (const Value& line : row["ViewConfig"].items())
      if (line["type"].view() == "Input") values.set(line["name"].view(), line["default"]);
    const Value changed = json(typed);
    for (const auto& [name, value] : changed.members()) {
      EXPECT_TRUE(values.contains(name)) << entry << " has no field " << name;
      values.set(name, value);
    }
    const Value answer = ask(protocol::debug::kDebugOperation, Value::map({{"op", row["OpType"]}, {"values", values}}));
    EXPECT_EQ(answer["resCode"].integer(), 0) << entry;
    return answer["data"]["text"].text();
  }
};

TEST_F(Makers, FindAnOperationBehindEveryEntry) {
  for (const std::string& entry : testConfig().getKeysOfTable("DebugEntry"))
    if (testConfig().getDataByNameIdAndKey("DebugEntry", entry, "OpType").integer() > 0) fire(entry);
}

TEST_F(Makers, ClimbTheTowerWithoutAFight) {
  const auto floor = [this] { return world().get<InfiniteTower>().getFloorLevel(); };
  fire("SetTowerFloor", R"({"floor": "12"})");
  EXPECT_EQ(floor(), 12);
  fire("OpenNewPhase");
  EXPECT_EQ(floor(), 16) << "the next guard stands on floor 15";
  fire("SetYesterDayTowerFloor", R"({"floor": "44"})");
  EXPECT_EQ(world().get<InfiniteTower>().getBest(), 44);
  const std::string day = protocol::tower::kTower + ".day";
  ask(protocol::tower::kEnterInfiniteGame);
  EXPECT_GT(player().at(day).integer(), 0);
  fire("ClearTodayTowerData");
  EXPECT_EQ(player().at(day).integer(), 0) << "the next visit begins a new climb";
  fire("ClearTowerData");
  EXPECT_TRUE(player().at(protocol::tower::kTower).isNull());
}

TEST_F(Makers, FillTheirBoxOfCards) {
  const auto cards = [this] {
    std::int64_t count = 0;
    for (const auto& [id, qualities] : player().at(protocol::autochess::kCards).members())
      for (const auto& [quality, held] : qualities.members()) count += held.integer();
    return count;
  };
  const std::int64_t before = cards();
  fire("AddCard", R"({"quality": "3"})");
  EXPECT_EQ(player().at(protocol::autochess::kCards + ".AutoChessH012_2.3").integer(), 1);
  fire("AddCards", R"({"cardAmount": "7"})");
  EXPECT_EQ(cards(), before + 8);
  EXPECT_EQ(fire("AutoChessCombat"), "0") << "nobody sits at the table";
  fire("AutoChessClearCards");
  EXPECT_EQ(cards(), 0);
  EXPECT_NE(fire("AddCard", R"({"cardId": "Nobody"})"), "");
}

TEST_F(Makers, WipeTheBoardOfOneGame) {
  const std::string kites = protocol::minigame::kClubGames + "ClubGame_Plane.weeklyHighScore",
                    hop = protocol::minigame::kClubGames + "ClubGame_Jump.weeklyHighScore";
  for (const char* who : {kAnn, kBob}) change(who, [&](PlayerData& data) { data.set(kites, 900), data.set(hop, 50); });
  fire("rsetMiniGamesRank");
  for (const char* who : {kAnn, kBob}) {
    EXPECT_EQ(player(who).at(kites).integer(), 0);
    EXPECT_EQ(player(who).at(hop).integer(), 50);
  }
  EXPECT_NE(fire("rsetMiniGamesRank", R"({"subId": "Chess"})"), "");
}

}  // namespace
}  // namespace qel
