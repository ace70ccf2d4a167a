#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Stage.h"
#include "support/SourceFolder.h"
#include "support/Tables.h"
#include "support/TestClient.h"

namespace qel {
namespace {

/// A player for whom this function has just opened. He has won the points that lead there, and his six heroes are as
/// strong as usual.
NewPlayer whoReached(const std::string& function) {
  ConfigReader& config = testConfig();
  const Value& condition = config.requireRecordById("UnlockSystem", function)["Condition"];
  const std::int64_t level = condition["LEVEL"].integer(11);
  NewPlayer player = newPlayer().with("player.level", level);
  for (const std::string& id : config.getKeysOfTable("StagePoint")) {
    const Value& point = config.getRecordById("StagePoint", id);
    const std::string map = point["Map"].text();
    if (map.starts_with("M") && map <= "M0" + std::to_string(std::clamp<std::int64_t>(level / 6, 2, 9)))
      player.with("player.stages." + map + ".points." + id + ".isPass", true);
  }
  Value cells = Value::map();
  for (const char* hero : {"H014", "H026", "H019", "H015", "H009", "H002"}) {
    player.with(
        "player.develop.heroes." + std::string(hero),
        Value::map({{"level", level}, {"quality", usualQuality(level)}, {"star", 3}, {"exp", 0}, {"expPool", 0}}));
    cells.set(std::to_string(cells.size() + 1), hero);
  }
  Value waves = Value::list();
  waves.push(cells);
  return player.with("player.teams.MAIN", Value::map({{"waves", waves}, {"sub", Value::map()}}));
}

/// Each test plays one mode: from home through its entrance, for a while there, and home again. The environment
/// variable QEL_TOUR=arena plays only one mode, and QEL_PICTURES=folder saves pictures.
class Modes : public testing::TestWithParam<std::pair<const char*, const char*>> {};

TEST_P(Modes, CanBeEnteredFromHomeAndLeftAgain) {
  const auto [name, function] = GetParam();
  if (const char* only = std::getenv("QEL_TOUR"); only && std::string_view(only) != name) GTEST_SKIP();
  TestClient client{whoReached(function)};
  client.open("homeView").run(1);
  client.tour(QEL_SOURCE_FOLDER "/tests/modes/" + std::string(name) + ".json");
  // Battles are played to their end by automatic play. All other views are left with the Back key.
  bool fights = false;
  for (int i = 0; i < 150 && client.viewName() != "homeView"; ++i) {
    const bool fought = std::exchange(fights, client.viewName() == "battlePlayer");
    if (!fights) client.client().stage().key(Key::Back);
    if (fights && !fought && client.shows("btn_auto")) client.tap("btn_auto");
    client.run(2);
  }
  EXPECT_EQ(client.viewName(), "homeView");
}

INSTANTIATE_TEST_SUITE_P(Each, Modes,
                         testing::Values(std::pair("shows", "StageSp_Entrance"),
                                         std::pair("rehearsal", "Stage_Practice"), std::pair("gala", "Elite_Stage"),
                                         std::pair("arena", "Arena_System"), std::pair("club", "Club_System"),
                                         std::pair("tower", "InfiniteTower"), std::pair("company", "TeamBattle_System"),
                                         std::pair("fairground", "Club_Game"), std::pair("roadshow", "Adventure_Stage"),
                                         std::pair("stormnight", "Stage_Hard"), std::pair("billing", "RUX"),
                                         std::pair("mothmap", "Myth_System"), std::pair("seatwar", "GroupBattle"),
                                         std::pair("chess", "AutoChess"), std::pair("camparena", "GroupArena_System"),
                                         std::pair("ladder", "Fight_RealTime_System"),
                                         std::pair("houses", "CrossArena")),
                         [](const auto& test) { return std::string(test.param.first); });

}  // namespace
}  // namespace qel
