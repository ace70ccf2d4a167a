#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

#include "TestServer.h"
#include "common/Log.h"
#include "protocol/debug.h"
#include "protocol/ruxfight.h"
#include "server/features/debug/DebugOperations.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

/// All entries of the debug box, of all features together.
class DebugEntries : public TestServer {
 protected:
  DebugEntries() {
    server->game().get<DebugOperations>().allow();
    winCampaign(kBob);
    winCampaign();
    change(kAnn, [](PlayerData& ann) { ann.set("player.createTime", ann.world().serverMillis() - 100 * kDay); });
    prepare();
  }

  /// Ann has played for long and is in a club and a team. Called again before each entry, to restore what the last one
  /// has changed.
  void prepare() {
    change(kAnn, [this](PlayerData& ann) {
      ann.set("player.level", 80);
      const Value running = ann.at("player.activities");
      for (const HonestRequests* feature : HonestRequests::all())
        if (feature->needs.player) feature->needs.player(ann);
      // Keep the activities of this week.
      if (!running.isNull()) ann.set("player.activities", running);
      for (const HonestRequests* feature : HonestRequests::all())
        if (feature->needs.server) feature->needs.server(server->game());
    });
  }

  struct EntryResult {
    std::int64_t code = 0;
    std::string text;
  };
  EntryResult runEntry(std::string_view entry, const char* typed = "{}") {
    const Value& row = testConfig().requireRecordById("DebugEntry", entry);
    Value values = Value::map();
    for (const Value& line : row["ViewConfig"].items())
      if (line["type"].view() == "Input") values.set(line["name"].view(), line["default"]);
    const Value changed = json(typed);
    for (const auto& [name, value] : changed.members()) values.set(name, value);
    const Value answer = ask(protocol::debug::kDebugOperation, Value::map({{"op", row["OpType"]}, {"values", values}}));
    return {answer["resCode"].integer(), answer["data"]["text"].text()};
  }

  static constexpr std::int64_t kDay = 86'400'000;
};

TEST_F(DebugEntries, AreAllCarriedOut) {
  // Parameters for entries that don't work with the default values of their fields.
  const std::map<std::string, const char*> parameters = {
      {"AddStageRank", R"({"uid": "1", "addCount": "5", "pointId": "H01P01", "combat": "900", "fightTime": "30000"})"},
      {"PassAllMapFullStar", R"({"mapId": "1"})"},
      {"AddFriendsGift", R"({"count": "1"})"},
      {"DeleteTBTeamMember", R"({"pos": "1"})"},
      {"AddTBTeamMember", R"({"heroId": "H012"})"},
      {"AddPlayerCon", R"({"count": "2"})"},
      {"AddMemberToClub", R"({"count": "3"})"},
  };
  // These entries answer with a text when they succeed. All others answer only when something is wrong.
  const std::set<std::string> answeringWithText = {"changeServerTime", "ShowVipLevel",     "AutoChessCombat",
                                                   "getClubBossRank",  "CheckBattleState", "ChangeLadderScore"};
  // An entry to run before, because others have ended or deleted what this one needs.
  const std::map<std::string, const char*> before = {{"FirstBye", "InitRuxFight"},
                                                     {"CheatRuxFight", "InitRuxFight"},
                                                     {"RuxPlayerRankAddData", "InitRuxFight"},
                                                     {"ClearMythActivityPlayerRankData", "MythActivityOncePass"}};
  std::map<std::string, std::string> left;
  for (const std::string& entry : testConfig().getKeysOfTable("DebugEntry"))
    if (testConfig().getDataByNameIdAndKey("DebugEntry", entry, "OpType").integer() > 0)
      left[entry] = "was never tried";

  // Some entries need a running activity, and no single week has them all.
  constexpr int kWeeks = 9;
  for (int week = 0; week < kWeeks && !left.empty(); ++week) {
    server->poll();
    ask(kRequestPlayerInfo);
    for (auto next = left.begin(); next != left.end();) {
      const auto entry = next++;
      prepare();
      if (const auto first = before.find(entry->first); first != before.end()) runEntry(first->second);
      if (entry->first == "FirstBye") ask(protocol::ruxfight::kApply);
      const auto typed = parameters.find(entry->first);
      const EntryResult told = runEntry(entry->first, typed == parameters.end() ? "{}" : typed->second);
      ASSERT_EQ(told.code, 0) << entry->first;
      entry->second = told.text;
      if (told.text.empty() || answeringWithText.contains(entry->first)) left.erase(entry);
    }
    clock.advance(7 * 86'400);
  }
  for (const auto& [entry, text] : left) ADD_FAILURE() << entry << ": " << text;
}

TEST_F(DebugEntries, HaveOneServerOperationEach) {
  std::set<int> wanted;
  for (const std::string& entry : testConfig().getKeysOfTable("DebugEntry"))
    wanted.insert(testConfig().getDataByNameIdAndKey("DebugEntry", entry, "OpType").asInt());
  // Operation 0 means that the client does it alone.
  wanted.erase(0);
  EXPECT_EQ(server->game().get<DebugOperations>().numbers(), wanted);
}

}  // namespace
}  // namespace qel
