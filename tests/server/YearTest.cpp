// A server runs for a year, with a player who comes each evening. This shows faults of all that fills up after weeks,
// repeats each season or comes once a year. New features add here what a faithful player does.
#include <gtest/gtest.h>

#include "TestServer.h"
#include "common/Log.h"
#include "legs/TimeUtil.h"
#include "protocol/activity.h"
#include "protocol/arena.h"
#include "protocol/chat.h"
#include "protocol/club.h"
#include "protocol/crossarena.h"
#include "protocol/develop.h"
#include "protocol/friends.h"
#include "protocol/mailbox.h"
#include "protocol/minigame.h"
#include "protocol/rank.h"
#include "protocol/task.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "support/DatabaseFile.h"

namespace qel {
namespace {

struct RegularRequest {
  int opcode;
  const char* params;
};
constexpr RegularRequest kEvening[] = {
    {protocol::develop::kFreeRecruit, R"({"poolId": "HeroDiamondOnce"})"},
    {protocol::chat::kSay, R"({"roomType": 8, "roomId": "", "content": "Good evening"})"},
    {protocol::minigame::kStart, R"({"game": "ClubGame_Jump"})"},
};
constexpr RegularRequest kSunday[] = {
    {protocol::develop::kAutoEmbattle, R"({"teamId": "MAIN"})"},
    {protocol::arena::kArenaData, "{}"},
    {protocol::rank::kRankData, R"({"type": 11, "start": 1, "end": 20})"},
    {protocol::friends::kFindFriends, "{}"},
};

class Year : public TestServer {
 protected:
  Year() {
    // On an old server hardly any neighbour grows any more, so a day takes little time to compute.
    removeDatabase(file);
    start(file);
    server->game().secret("neighbours").set("began", 0);
    // Rankings of earlier years. Some have to be deleted for the next ones.
    for (int i = 1; i <= 19; ++i) server->game().secret("activity.places").set("old" + std::to_string(i), Value::map());
    server->poll();
    start(file);
    Log::setSink([this](LogLevel level, auto, std::string_view line) {
      if (level >= LogLevel::Error) errors.emplace_back(line);
    });
    change(kAnn, [](PlayerData& data) {
      data.set("player.level", 60);
      for (const char* id : {"H002", "H007", "H009", "H012", "H014", "H015", "H026", "H035"})
        data.set(protocol::develop::heroPath(id), json(R"({"level": 60, "star": 4, "quality": 40})"));
      data.set("player.teams.CLUB_BOSS", json(R"({"waves": [{"1": "H002", "2": "H012", "3": "H014"}], "sub": {}})"));
    });
    winCampaign();
  }
  ~Year() override {
    Log::setSink({});
    server.reset();
    removeDatabase(file);
  }

  /// Donates, boosts and opens packs. The club's boss and a rival in the club arena are fought only once a season,
  /// because real battles take long.
  void visitClub(int day) {
    using namespace protocol::club;
    // Days between two fights against the club's boss, and between two in the club arena.
    constexpr int kSeason = 80;
    if (player().at("player.clubId").text().empty()) EXPECT_EQ(code(kQuickJoinClub, "{}"), 0);
    ask(kDonate, R"({"techId": "ClubTech_House", "pointId": "Club_Contribute_1", "donation": "ClubDonation_1",
                     "times": 0})");
    ask(kChangeTrainTeam, R"({"spot": 1, "heroId": "H002"})");
    ask(kAutoBoostAll);
    for (int pack = 0; pack < 5; ++pack) ask(kOpenNewPack);
    ask(kTakeAllRewards);
    if (day >= kSeason * (bossFights + 1)) {
      const Value giant = ask(kBossEnter)["data"]["currPoint"]["id"];
      change(kAnn, [&](PlayerData& data) { data.set("player.playerClub.clubBossInfo.fought." + giant.text(), true); });
      bossFights += code(kQuickFight, Value::map({{"pointId", giant}})) == 0;
    }
    if (day >= kSeason * (arenaFights + 1)) {
      const Value theme = ask(kArenaMain)["data"]["main"]["themes"].at(0), rivals = theme["matchRivals"];
      // There are no rivals on Sundays.
      if (rivals.empty()) return;
      const Value& last = rivals.at(rivals.size() - 1);
      const Value fight = Value::map({{"themeId", theme["id"]}, {"rid", last["rid"]}, {"place", last["place"]}});
      arenaFights += code(kArenaFight, fight) == 0;
    }
  }
  void playEvening(int day) {
    const bool sunday = day % 7 == 0;
    EXPECT_EQ(code(kRequestPlayerInfo, "{}"), 0);
    visitClub(day);
    for (const RegularRequest& request : kEvening) ask(request.opcode, request.params);
    for (const RegularRequest& request : kSunday)
      if (sunday) ask(request.opcode, request.params);
    for (const BaseActivity* activity : world().get<ActivityList>().getAll()) activitiesSeen.insert(activity->getId());
    Value letters = Value::list();
    const Value box = ask(protocol::mailbox::kAllMails);
    for (const Value& mail : box["data"]["mails"].items()) letters.push(mail["id"]);
    if (!letters.empty()) ask(protocol::mailbox::kAllMailRewards, Value::map({{"mailIds", letters}}));
  }
  /// Bytes that the server stores for the player and for itself.
  std::size_t storedBytes() {
    std::size_t sum = writeJson(player().tree()).size();
    for (const std::string& key : server->game().secretKeys("")) sum += writeJson(readOnlyServer().secret(key)).size();
    return sum;
  }
  const Server& readOnlyServer() { return server->game(); }

  const std::string file = testing::TempDir() + "qel-year-test.db";
  std::vector<std::string> errors;
  std::set<std::string> activitiesSeen;
  // How many fights there were against the club's boss, and in the club arena.
  int bossFights = 0, arenaFights = 0;
};

TEST_F(Year, CausesNoErrorsAndFillsNoStorage) {
  std::size_t inSummer = 0;
  for (int day = 1; day <= 365; ++day) {
    // The player comes at nine in the evening.
    for (const int hours : {1, 8, 7, 8}) {
      clock.advance(hours * 3600);
      server->poll();
      if (hours == 1) playEvening(day);
    }
    ASSERT_TRUE(errors.empty()) << "day " << day << ": " << errors.front();
    if (day == 180) inSummer = storedBytes();
  }
  EXPECT_LT(storedBytes(), inSummer * 1.2) << "something is never forgotten";
  EXPECT_GT(activitiesSeen.size(), 5u);
  EXPECT_EQ(bossFights, 4);
  EXPECT_EQ(arenaFights, 4);
  EXPECT_EQ(readOnlyServer().secret("activity.places").size(), 20u)
      << "rankings have ended, and the oldest are forgotten";
}

}  // namespace
}  // namespace qel
