#include <gtest/gtest.h>

#include "engine/Stage.h"
#include "protocol/activity.h"
#include "qel/gameplay/minigame/api.h"
#include "server/features/activity/Activities.h"
#include "server/features/minigame/MiniGames.h"
#include "support/Look.h"
#include "support/TestClient.h"

namespace qel {
namespace {

TEST(DartsScreen, PlaysFromItsStartViewToTheCard) {
  testConfig().setField("Activity", "Act_Darts", "TimeFactor",
                        Value::map({{"day", 1}, {"days", 7}, {"cycle", 1}, {"week", 0}}));
  TestOptions options;
  options.server = [](Server& server) {
    auto& games = server.get<MiniGames>();
    server.get<Activities>().add("MINIGAME", {.newDay = [](PlayerData& player, const std::string& path, const Value&) { player.set(path + "curTimes", 3); },
      .act = [&games](PlayerData& player, const std::string&, const Value& row, const Value& param) -> Answer {
        if (param["doActivityType"].integer() == 101) return games.start(player, row["Id"].text());
        Value report = param; report.erase("doActivityType");
        return games.finish(player, row["Id"].text(), report);
      }});
  };
  TestClient client(newPlayer().with("player.level", 30), options);
  client.open(kMiniGameMainView, {std::string(MiniGameType::kDarts)});
  look(client, "wheel-darts.png");
  client.tap("game.btn_play").wait("main.btn_begin").tap("main.btn_begin").run(2.2);
  look(client, "darts.png");
  Stage& stage = client.client().stage();
  for (int i = 0; i < 3; ++i) {
    stage.touch({.id = 9, .phase = Touch::Phase::Began, .at = {700, 200}});
    stage.touch({.id = 9, .phase = Touch::Phase::Ended, .at = {700, 200}});
    client.run(0.37);
  }
  look(client, "darts2.png");
  client.run(90);
  client.wait("main.card.beginbtn");
  look(client, "darts-card.png");
  client.tap("main.btn_close").run(1);
  look(client, "darts-start.png");
}

}  // namespace
}  // namespace qel
