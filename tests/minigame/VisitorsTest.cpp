#include <gtest/gtest.h>

#include "config/ConfigReader.h"
#include "engine/Stage.h"
#include "protocol/activity.h"
#include "protocol/minigame.h"
#include "protocol/pairs.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/view/VisitingGames.h"
#include "support/Look.h"
#include "support/TestClient.h"

namespace qel {
namespace {

using namespace protocol::minigame;

/// A finger that comes down and leaves.
void touch(TestClient& client, Vec2 at) {
  Stage& stage = client.client().stage();
  stage.touch({.id = 9, .phase = Touch::Phase::Began, .at = at});
  stage.touch({.id = 9, .phase = Touch::Phase::Ended, .at = at});
}

/// Days until the stall is in town and open.
double daysUntil(TestClient& client, const std::string& id) {
  const auto window = activityWindow(client.player().world(), id);
  return std::max<double>(0, static_cast<double>(window.open - client.player().world().serverMillis() / 1000)) + 3600;
}

struct Visitor {
  const char* activity;
  const View<OpenMiniGame>& view;
  std::vector<Vec2> taps;  // one after the other, again and again
  double every;            // seconds
};

class Visitors : public testing::TestWithParam<Visitor> {};

TEST_P(Visitors, ArePlayedFromTheirStallToTheCardAndOnceMore) {
  const Visitor& visitor = GetParam();
  TestClient client(newPlayer().with("player.level", 30));
  client.clock().advance(daysUntil(client, visitor.activity));
  client.breakConnection();
  client.run(2);
  client.open(visitor.view, {visitor.activity, true}).wait("main.btn_begin").tap("main.btn_begin").run(1);
  const std::string name = visitor.activity;
  for (int i = 0; i < 40 && !client.shows("MiniGameResultView"); ++i) {
    touch(client, visitor.taps[static_cast<std::size_t>(i) % visitor.taps.size()]);
    client.run(visitor.every);
    if (i == 3 || i == 14 || i == 30) look(client, name + "-" + std::to_string(i) + ".png");
  }
  if (!client.shows("main.card.beginbtn")) {
    client.tap(client.shows("btn_pause") ? "btn_pause" : "back_btn").wait("main.confirm_btn").tap("main.confirm_btn");
    client.wait("main.card.beginbtn");
  }
  look(client, name + "-card.png");
  const auto results = [&] {
    int count = 0;
    for (const Value& sent : client.sent(protocol::activity::kDoActivity))
      count += sent["param"]["doActivityType"].integer() == kResult;
    return count;
  };
  EXPECT_EQ(results(), 1);
}

INSTANTIATE_TEST_SUITE_P(
    Fairground, Visitors,
    testing::Values(Visitor{"Act_Sarvik", kSarvikGameView, {{500, 300}}, 0.9},
                    Visitor{"Act_Hoops", kCircusGameView, {{500, 300}}, 1.1},
                    Visitor{"Act_Dash", kBreakoutGameView, {{500, 400}, {900, 70}, {500, 210}, {1000, 70}}, 0.5},
                    Visitor{"Act_Bouquets", kProposalGameView, {{430, 245}, {620, 363}, {810, 481}, {1000, 245}}, 0.3}),
    [](const auto& info) { return std::string(info.param.activity); });

TEST(Pairs, IsPickedOnceADay) {
  TestClient client(newPlayer().with("player.level", 30));
  client.open(kRfCardView).run(1.2);
  look(client, "pairs.png");
  client.tap("main.cards.card_2").run(1.5);
  EXPECT_EQ(client.sent(protocol::pairs::kPick).size(), 1u);
  look(client, "pairs-reward.png");
}

}  // namespace
}  // namespace qel
