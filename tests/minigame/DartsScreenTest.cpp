/*
 * Plays a whole game of darts from the start view to its card and back, keeping a picture of each
 * stage.
 */
#include <gtest/gtest.h>

#include "engine/Stage.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/minigame/api.h"
#include "support/Look.h"
#include "support/TestClient.h"

namespace qel {
namespace {

TEST(DartsScreen, PlaysFromItsStartViewToTheCard) {
  TestClient client(newPlayer().with("player.level", 30));
  const auto window = activityWindow(client.player().world(), "Act_Darts");
  // The window's opening is in seconds and the server's time in milliseconds, hence the division.
  // The clock lands one hour after the opening.
  client.clock().advance(static_cast<double>(window.open - client.player().world().serverMillis() / 1000) + 3600);
  // The clock has leapt by an unknown time, so the client gets a fresh connection and two seconds
  // for it.
  client.breakConnection();
  client.run(2);
  client.open(kMiniGameMainView, {std::string(MiniGameType::kDarts)});
  look(client, "wheel-darts.png");
  client.tap("game.btn_play").wait("main.btn_begin").tap("main.btn_begin").run(2.2);
  look(client, "darts.png");
  Stage& stage = client.client().stage();
  // Three short touches at the same place.
  for (int i = 0; i < 3; ++i) {
    stage.touch({.id = 9, .phase = Touch::Phase::Began, .at = {700, 200}});
    stage.touch({.id = 9, .phase = Touch::Phase::Ended, .at = {700, 200}});
    client.run(0.37);
  }
  look(client, "darts2.png");
  // Nobody touches the screen now, and the game has to reach its end by itself.
  client.run(90);
  client.wait("main.card.beginbtn");
  look(client, "darts-card.png");
  client.tap("main.btn_close").run(1);
  look(client, "darts-start.png");
}

}  // namespace
}  // namespace qel
