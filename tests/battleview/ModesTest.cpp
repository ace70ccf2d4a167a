#include <gtest/gtest.h>

#include "battleview/Show.h"
#include "common/Json.h"
#include "qel/base/ViewRegistry.h"

namespace qel {
namespace {

TEST(BattleModes, WhoLeavesHasLostAtOnce) {
  std::string reported;
  bool mayLeave = false;
  int asked = 0;
  BattlePlay play{.session = byHand(battleOfHeroes(), "1")};
  play.decided = [&](BattleSession& session) { reported = session.resultSummary()["reason"].text(); };
  play.leaving = [&](const std::function<void(bool)>& answer) { ++asked, answer(mayLeave); };
  Show show(std::move(play));
  const auto leave = [&] {
    show.client.run(2).tap("btn_pause").wait("battlePauseView").run(1).tap("btn_leave").run(0.4);
  };
  leave();
  EXPECT_EQ(asked, 1);
  ASSERT_FALSE(show.end) << "the mode has kept the player here";
  const double before = show.model().time;
  show.client.run(1);
  EXPECT_GT(show.model().time, before) << "and the fight goes on";
  mayLeave = true;
  leave();
  ASSERT_TRUE(show.end) << "nobody waits before a frozen stage";
  EXPECT_FALSE(show.end->won);
  EXPECT_EQ(show.end->winner, kBattleSideB);
  EXPECT_EQ(show.end->reason, "PLAYER_LEFT");
  EXPECT_EQ(reported, "PLAYER_LEFT");
}

TEST(BattleModes, SkippingOpensAfterAWhile) {
  BattleOptions options;
  takeBattleConfig(parseJson(R"({"IsSkip": {"SkipMode": 1, "SkipTime": 5}, "SpeedButton": 1, "IsEnemyBar": 1,
                                 "BattleControllerSpeed": {"S1": "FALSE", "S2": "TRUE", "S3": "TRUE", "S4": "FALSE"}})")
                       .value,
                   options);
  Show show({.session = session(4), .options = options});
  show.client.run(2);
  EXPECT_EQ(show.client.text("btn_speed"), "×2");
  EXPECT_EQ(show.client.text("btn_skip"), "Skip 3");
  show.client.tap("btn_skip").run(0.2);
  EXPECT_NE(show.model().phase, BattleModel::Phase::Over);
  show.client.run(3.2).tap("btn_skip");
  EXPECT_EQ(show.client.text("btn_skip"), "Skip");
  EXPECT_EQ(show.model().phase, BattleModel::Phase::Over);
}

TEST(BattleModes, AFightOfOthersIsShownAndLeadsBack) {
  const auto fought = session(7);
  fought->simulator().run();
  TestClient client;
  EXPECT_FALSE(watchBattle(client.client(), Value::map({{"frames", "many"}})));
  ASSERT_TRUE(watchBattle(client.client(), fought->records().dumpRecords(), {.back = Route{.view = "bagView"}}));
  client.wait("battlePlayer").run(1).tap("btn_skip").wait("bagView");
}

/// A mode that shows both sides first, and has an event of its own.
class OwnBattle : public BattleMainMediator {
 public:
  using BattleMainMediator::BattleMainMediator;
  static inline std::function<void()> begin;
  static inline int entered = 0;
  static inline std::function<void()> finish;

 protected:
  void prelude(std::function<void()> go) override { begin = std::move(go); }
  bool showOwn(const Timeline&, const RecordedEvent& event) override {
    entered += event.name() == record::SpawnUnit::kName;
    return false;
  }
  void postlude(const BattleEnd&, std::function<void()> done) override { finish = std::move(done); }
};

TEST(BattleModes, AModeHasStepsOfItsOwn) {
  static constexpr View<BattlePlay> kOwn{"ownBattle"};
  TestOptions options;
  options.client = [](Client& client) {
    client.views().add<OwnBattle>(kOwn, "asset/ui/BattleMainView.csb", {.point = "M01P04"});
  };
  Show show({.session = session(4), .options = {.skipButton = {}}}, options, kOwn);
  show.client.run(3);
  EXPECT_EQ(show.model().time, 0);
  OwnBattle::begin();
  show.client.run(3);
  EXPECT_EQ(OwnBattle::entered, 12);
  show.client.tap("btn_skip").run(5);
  EXPECT_FALSE(show.end);
  OwnBattle::finish();
  EXPECT_TRUE(show.end);
  OwnBattle::begin = OwnBattle::finish = nullptr;
}

}  // namespace
}  // namespace qel
