#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <optional>
#include <string>

#include "battle/Teams.h"
#include "common/Json.h"
#include "common/Number.h"
#include "engine/Stage.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/view/BattleMainMediator.h"
#include "qel/battle/view/api.h"
#include "support/TestClient.h"

namespace qel {

inline std::shared_ptr<BattleSession> session(int seed) {
  return std::make_shared<BattleSession>(battleOfHeroes(), BattleSeeds{seed, seed}, BattleSession::Sends::Records);
}

inline std::shared_ptr<BattleSession> session(BattleSetup setup) {
  return std::make_shared<BattleSession>(std::move(setup), BattleSeeds{3, 3}, BattleSession::Sends::Inputs);
}

/// A battle in which only the test plays. Hero H026 can be called; `waiting` is his kind, such as "TANK".
inline std::shared_ptr<BattleSession> byHand(BattleSetup setup, const std::string& waiting) {
  setup.playerA.ai.enabled = setup.playerB.ai.enabled = false;
  setup.playerA.substitutes.insert(setup.playerA.substitutes.begin(), hero("s1", "H026", waiting));
  return session(std::move(setup));
}

/// A record of ten seconds with one team, in which only the given fighters do anything.
inline std::shared_ptr<const BattleRecorder> recordOf(std::string_view fighters) {
  auto records = std::make_shared<BattleRecorder>();
  const std::string team = R"({"frames": 300, "timelines": [
    {"id": "$MAIN", "events": [[0, "Start"], [1, "GoFighting"]]},
    {"id": "p", "type": "BattlePlayer", "events": [[0, "NewPlayer", {"id": "p", "side": 1}]]},)";
  EXPECT_TRUE(records->restoreRecords(parseJson(team + std::string(fighters) + "]}").value));
  return records;
}

/// A client that shows a battle on its screen.
class BattleOnScreen {
 public:
  explicit BattleOnScreen(BattlePlay play, Size screen = {1136, 640})
      : BattleOnScreen(std::move(play), {.screen = screen}, kBattleView) {}
  /// Shows the battle in a view that `options` has registered.
  BattleOnScreen(BattlePlay play, TestOptions options, const View<BattlePlay>& view) : client({}, std::move(options)) {
    play.seen = [this](const BattleEnd& seen) { end = seen; };
    playBattle(client.client(), std::move(play), view);
    client.wait(view.name);
  }
  void finish(float frame = 1 / 30.0f) {
    for (int i = 0; i < 20000 && !end; ++i) client.clock().advance(frame), client.client().step(frame);
    ASSERT_TRUE(end) << "it never ended";
  }
  void playTo(int frame) {
    while (model().time < frame * 1000 / 30.0) client.run(1 / 30.0);
  }
  const BattleModel& model() { return dynamic_cast<BattleMainMediator&>(*client.client().scene().topView()).model(); }
  /// The visible fighters with their health, rage and number of buffs.
  std::string standing() {
    std::string all;
    for (const BattleRoleModel& role : model().roles()) {
      const Node* figure = client.client().stage().root().find("ground.fighters." + role.id);
      if (!figure || !figure->visible()) continue;
      all += role.id + " " + numberText(role.hp) + " " + numberText(role.rp) + " " +
             numberText(static_cast<double>(role.buffs().size())) + "\n";
    }
    return all;
  }

  std::optional<BattleEnd> end;
  TestClient client;
};

}  // namespace qel
