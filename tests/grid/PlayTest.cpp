/*
 * Plays on a grid floor through the server's request handler and checks answers, refusals and the
 * goods that remain. The handler builds a new TestMode and GridPlay for each request, so whatever
 * lasts between requests is kept in the PlayerData. A test first puts the player on a row of cells
 * with layRow(), then sends batches of actions with act() or send(). Batches carry a number that
 * must follow the last accepted one, and the fixture keeps count of it.
 */
#include "server/features/grid/GridPlay.h"

#include <gtest/gtest.h>

#include <set>

#include "common/Json.h"
#include "protocol/develop.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "server/TestServer.h"

namespace qel {
namespace {

namespace codes = protocol::develop;
constexpr int kAct = 59001;

/// A simple mode for these tests. It only counts the player's goods, and all its battles are that of the campaign's
/// first point.
class TestMode : public GridMode {
 public:
  // The mode holds nothing but this reference. Any number of modes for the same player therefore
  // see the same purse, and the tests create one wherever they need it.
  explicit TestMode(PlayerData& player) : _player(player) {}
  GridTables tables() const override { return {&_player.world().config(), "MythStage"}; }
  // All costs are checked before the first is taken, so a payment that fails leaves the purse as
  // it was.
  bool pay(const Value& costs) override {
    for (const Value& cost : costs.items())
      if (held(cost["code"].text()) < cost["amount"].number()) return false;
    for (const Value& cost : costs.items()) add(cost["code"].text(), -cost["amount"].number());
    return true;
  }
  // A text is the id of a record in the Reward table, anything else is already the list of
  // entries. Goods are counted by their code alone, and the type of an entry plays no part.
  Value give(const Value& reward) override {
    const Value& entries =
        reward.isText() ? _player.world().config().getDataByNameIdAndKey("Reward", reward.view(), "Content") : reward;
    for (const Value& entry : entries.items()) add(entry["code"].text(), entry["amount"].number());
    return entries;
  }
  int keys() const override { return static_cast<int>(held("MI_Key")); }
  Value robotInfo(const GridElement&) override { return Value::list({Value::map({{"combat", 100}})}); }
  // The team is recorded when the fight is prepared. battle() reads it from there, so later
  // changes to the team don't alter a fight that has begun.
  Answer prepareFight(const GridElement&, int index, const Value&) override {
    if (index != 1) return Answer::refuse(codes::kBadRequest);
    World& world = _player.world();
    return Value::map({{"playerData", battlePlayerData(world, world.get<TeamBook>().activeTeam("MAIN"), "NORMAL")}});
  }
  BattleSetup battle(const Value& prepared) override {
    World& world = _player.world();
    return stageBattle(world, world.config().requireRecordById("StagePoint", "M01P01"), prepared["playerData"]);
  }
  Value reward(const GridElement&, int, const GridFight& fight) override {
    return fight.win ? Value::list({Value::map({{"type", 7}, {"code", "0"}, {"amount", 3}})}) : Value::list();
  }
  // Victories and defeats are counted in the purse beside the goods, so held("won") and
  // held("lost") tell how many fights have taken effect.
  void applyFight(GridPlay&, GridElement&, int, const GridFight& fight, const Value& reward) override {
    add(fight.win ? "won" : "lost", 1);
    give(reward);
  }
  Value team() const override { return Value::map(); }
  // There is no next floor in this mode: going up just ends the game, and later actions find no
  // floor.
  int floorUp(GridPlay& play) override {
    play.leave();
    return 0;
  }

  // A const method doesn't make the referenced player const, so std::as_const is needed to choose
  // the reading form of secret(). Goods that were never added count as 0.
  double held(const std::string& code) const { return std::as_const(_player).secret("purse")[code].number(); }
  void add(const std::string& code, double amount) { _player.secret("purse").set(code, held(code) + amount); }

 private:
  PlayerData& _player;
};

class Grid : public TestServer {
 protected:
  Grid() {
    server->game().handle(kAct, [](Request request) {
      TestMode mode(request.player);
      return GridPlay(request.player, "test", mode).act(request.params);
    });
  }
  /// Puts the player on a floor with a single row of cells. The first is open and empty, the others are covered and
  /// have these elements; "" for none.
  void layRow(std::initializer_list<const char*> elements) {
    // The floor is written straight into the player's data, without a request, so the number of
    // the last batch doesn't change.
    change(kAnn, [&](PlayerData& data) {
      TestMode mode(data);
      GridFloor floor(mode.tables());
      Value row = Value::list({Value::map({{"state", GridState::kOpen}})});
      for (std::size_t i = 0; i < elements.size(); ++i) row.push(Value::map({{"state", GridState::kFog}}));
      floor.sync(Value::list({row}));
      // y is raised before the id is looked at, so the first element lands in cell 12, the second
      // in 13, and "" still uses up a cell. Each element gets "needKeys", which matters for the
      // door.
      int y = 1;
      for (const char* id : elements)
        if (++y; *id) floor.put({1, y}, Value::map({{"id", id}, {"needKeys", 1}}));
      // This must come after all elements are in place, because what a cell shows depends on what
      // it holds.
      floor.liftFog();
      GridPlay(data, "test", mode).enter(std::move(floor));
    });
  }
  // Sends a batch of one action. The tests pass 0 as the position when an action concerns no
  // particular cell.
  Value act(const char* type, int pos, Value params = Value::map()) {
    return send(Value::list({Value::map({{"type", type}, {"pos", pos}, {"params", std::move(params)}})}));
  }
  Value send(const Value& actions) {
    const Value answer = ask(kAct, Value::map({{"actions", actions}, {"number", number + 1}}));
    // A refused batch doesn't use up its number, so the next one is sent with the same number.
    if (answer["resCode"].integer() == 0) ++number;
    return answer;
  }
  // This performs the action like act() does. A result of 0 means that it was accepted and has
  // taken effect.
  int refusal(const char* type, int pos, Value params = Value::map()) {
    return act(type, pos, std::move(params))["resCode"].asInt();
  }
  double held(const char* code) { return TestMode(player()).held(code); }
  static std::string shown(const Value& answer, std::size_t place = 0) {
    return answer["data"]["display"].at(place)["type"].text();
  }
  // The number of the last batch of actions that the server has accepted.
  int number = 0;
};

TEST_F(Grid, ABatchHappensWholeOrNotAtAll) {
  layRow({"ME_Key", "ME_Dust_5", "ME_Door"});
  const auto action = [](const char* type, int pos) { return Value::map({{"type", type}, {"pos", pos}}); };
  EXPECT_EQ(refusal("pick", 12), codes::kBadRequest) << "it is still covered";
  EXPECT_EQ(refusal("open", 13), codes::kBadRequest) << "out of reach";
  // The first two actions are valid, but the second pick finds an empty cell. The refusal must
  // take back the opening as well, which is why cell 12 can be opened again in the next batch.
  EXPECT_EQ(send(Value::list({action("open", 12), action("pick", 12), action("pick", 12)}))["resCode"].integer(),
            codes::kBadRequest);
  EXPECT_EQ(held("MI_Key"), 0) << "nothing of a refused batch remains";

  const Value answer = send(Value::list({action("open", 12), action("pick", 12), action("open", 13)}));
  EXPECT_EQ(held("MI_Key"), 1);
  const Value& cells = answer["data"]["d"]["cells"];
  EXPECT_EQ(cells["12"]["state"].integer(), GridState::kNone);
  EXPECT_EQ(cells["13"]["element"]["id"].text(), "ME_Dust_5");
  EXPECT_FALSE(cells["14"].contains("element"));

  // The connection broke before the answer came. The same batch again must bring the same answer, and no second key.
  const Value again = ask(kAct, Value::map({{"actions", Value::list({action("open", 14)})}, {"number", number}}));
  // The repeated batch asks for something else, to open cell 14, and still gets the old answer.
  // The server goes by the number and not by the content.
  EXPECT_TRUE(again["data"] == answer["data"]);
  // One number was left out, so this batch is refused, although it has no actions.
  EXPECT_EQ(ask(kAct, Value::map({{"actions", Value::list()}, {"number", number + 2}}))["resCode"].integer(),
            codes::kBadRequest);
}

/// Each of these actions is free, but their answers are stored, so a batch must have a limit.
TEST_F(Grid, ABatchWithTooManyActionsIsRefused) {
  layRow({"ME_Nevra"});
  act("open", 12);
  Value looks = Value::list();
  for (int i = 0; i < 1000; ++i) looks.push(Value::map({{"type", "active"}, {"pos", 12}}));
  EXPECT_EQ(send(looks)["resCode"].integer(), codes::kBadRequest);
  // The same action alone is accepted, so the batch was refused for its length.
  EXPECT_EQ(refusal("active", 12), 0);
}

TEST_F(Grid, TheDoorOpensOnlyWithEnoughKeys) {
  layRow({"ME_Door", "ME_Key"});
  act("open", 12);
  EXPECT_EQ(refusal("floorUp", 12), codes::kConditionMissing);
  // The uncovered door doesn't block the way as an enemy would, so the key behind it can be
  // reached.
  act("open", 13);
  act("pick", 13);
  EXPECT_EQ(refusal("floorUp", 12), 0);
  EXPECT_EQ(refusal("open", 12), codes::kBadRequest) << "there is no floor any more";
}

TEST_F(Grid, AnEventGoesOnAtTheStepWhereItStopped) {
  layRow({"ME_Nevra", "ME_Ebbo", "Myth_TEXT0201", "ME_PayBox"});
  act("open", 12);
  // Cell 12 is open, but its event starts only with "active". Until then there is no question that
  // an option could answer.
  EXPECT_EQ(refusal("optionSelect", 12, Value::map({{"option", 2}})), codes::kBadRequest) << "nobody was asked yet";
  EXPECT_EQ(act("active", 12)["data"]["display"].at(0)["panel"]["type"].text(), "OPTION");
  EXPECT_EQ(refusal("optionSelect", 12, Value::map({{"option", 3}})), codes::kBadRequest);
  EXPECT_EQ(act("optionSelect", 12, Value::map({{"option", 2}}))["data"]["display"].at(0)["panel"]["type"].text(),
            "REWARD");
  // The event stays at its reward until that is taken. Asking again shows the same panel and
  // doesn't go back to the question.
  EXPECT_EQ(act("active", 12)["data"]["display"].at(0)["panel"]["type"].text(), "REWARD") << "it opens again";
  const Value taken = act("takeReward", 12);
  EXPECT_GT(taken["data"]["res"]["rewards"].size(), 0u);
  EXPECT_EQ(taken["data"]["d"]["cells"]["12"]["state"].integer(), GridState::kNone);
  EXPECT_EQ(refusal("takeReward", 12), codes::kBadRequest);

  // Takes away whatever the first event gave of these goods, so that the player can't afford the
  // option that costs some.
  change(kAnn, [](PlayerData& data) { TestMode(data).add("0", -TestMode(data).held("0")); });
  act("open", 13);
  act("active", 13);
  // Too little money is no refusal here: the batch is accepted and the answer shows the failure.
  // The event remains at its question, so the other option can still be chosen.
  EXPECT_EQ(shown(act("optionSelect", 13, Value::map({{"option", 2}}))), "COSTFAIL");
  EXPECT_EQ(shown(act("optionSelect", 13, Value::map({{"option", 1}}))), "TIPS");
  EXPECT_EQ(held("MI_Biscuit"), 1);

  act("open", 14);
  EXPECT_EQ(refusal("clearElm", 14), codes::kConditionMissing) << "it has not had its say";
  EXPECT_EQ(shown(act("active", 14)), "BUBBLE");
  EXPECT_EQ(refusal("clearElm", 14), 0);

  act("open", 15);
  // The purse has no diamonds yet. In contrast to the option above, a box that can't be paid for
  // refuses the batch.
  EXPECT_EQ(refusal("takeBox", 15, Value::map({{"index", 1}})), codes::kNotEnough);
  change(kAnn, [](PlayerData& data) { TestMode(data).add("IR_Diamond", 60); });
  EXPECT_GT(act("takeBox", 15, Value::map({{"index", 1}}))["data"]["res"]["rewards"].size(), 0u);
  EXPECT_EQ(refusal("takeBox", 15, Value::map({{"index", 1}})), codes::kAlreadyDone);
  // The indexes of the boxes run from 1 to 3.
  EXPECT_EQ(refusal("takeBox", 15, Value::map({{"index", 4}})), codes::kBadRequest);
  EXPECT_EQ(refusal("clearElm", 15), codes::kConditionMissing) << "two boxes are still closed";
}

TEST_F(Grid, TheThreeBoxesOfACellHoldDifferentRewards) {
  change(kAnn, [](PlayerData& data) { TestMode(data).add("IR_Diamond", 1000); });
  // Different rewards could come about by chance in one cell, so six new floors are tried.
  for (int cell = 0; cell < 6; ++cell) {
    layRow({"ME_PayBox"});
    act("open", 12);
    // The rewards are compared as JSON text, so two equal boxes would leave fewer than three
    // entries in the set.
    std::set<std::string> found;
    for (int box = 1; box <= 3; ++box)
      found.insert(writeJson(act("takeBox", 12, Value::map({{"index", box}}))["data"]["res"]["rewards"]));
    EXPECT_EQ(found.size(), 3u);
  }
}

TEST_F(Grid, ASweepWaitsForConfirmationAndCanBeRefusedOnce) {
  layRow({"ME_MM01_S1", "ME_Key"});
  EXPECT_EQ(shown(act("fightInfo", 12)), "BATTLE");
  EXPECT_EQ(refusal("open", 13), codes::kBadRequest) << "somebody stands in the way";
  // The sweep only computes a result. It changes neither the floor nor the purse until it is
  // confirmed, and other actions are refused up to then.
  EXPECT_TRUE(act("sweep", 12)["data"]["res"]["result"]["win"].boolean());
  EXPECT_EQ(refusal("fightInfo", 12), codes::kConditionMissing);
  // Declining throws the result away, so the victory isn't counted. The enemy can't be swept a
  // second time, or a player could repeat it until the result pleased him.
  EXPECT_EQ(refusal("sweepConfirm", 0, Value::map({{"accept", 0}})), 0);
  EXPECT_EQ(held("won"), 0);
  EXPECT_EQ(refusal("sweep", 12), codes::kAlreadyDone);

  layRow({"ME_MM01_S1", "ME_Key"});
  act("sweep", 12);
  const Value won = act("sweepConfirm", 0, Value::map({{"accept", 1}}));
  EXPECT_EQ(won["data"]["d"]["cells"]["12"]["state"].integer(), GridState::kNone);
  // These are the three that TestMode::reward() gives for a victory. Cell 13 opens next because
  // the enemy is gone.
  EXPECT_EQ(held("0"), 3);
  EXPECT_EQ(refusal("open", 13), 0);
}

TEST_F(Grid, AFightCantBeUndoneByDisconnecting) {
  layRow({"ME_MM01_S1", "ME_Key"});
  const Value first = act("fightBegin", 12)["data"]["res"];
  // A fight that has begun must be finished first, so it can't be exchanged for a sweep.
  EXPECT_EQ(refusal("sweep", 12), GS_KickOut);
  const Value second = act("fightBegin", 12)["data"]["res"];
  // Equal seeds mean the same battle again, so breaking off brings no better luck.
  EXPECT_EQ(first["logicSeed"].integer(), second["logicSeed"].integer());
  // After the second interruption the battle is decided by automatic play.
  EXPECT_EQ(shown(act("fightBegin", 12)), "AUTOBATTLE");
  // Which side wins doesn't matter here, only that exactly one result was counted.
  EXPECT_EQ(held("won") + held("lost"), 1);

  layRow({"ME_MM01_S1", "ME_Key"});
  const Value fight = act("fightBegin", 12)["data"]["res"];
  // The test plays the client's part: it builds the battle from the data in the answer and runs it
  // with the same two seeds, so the server can arrive at the same result.
  TestMode mode(player());
  BattleSession session(mode.battle(fight["battle"]), {fight["logicSeed"].integer(), fight["dataSeed"].integer()},
                        BattleSession::Sends::Inputs);
  session.simulator().input({.player = session.simulator().setup().playerA.id, .op = "Auto", .on = true});
  session.simulator().run();
  // Both reports hold the same inputs, and only the winner differs. The server must notice this by
  // computing the battle itself.
  Value report = session.resultSummary(), lie = report;
  lie.set("result", report["result"].integer() == kBattleSideA ? kBattleSideB : kBattleSideA);
  EXPECT_EQ(refusal("fightFinish", 0, Value::map({{"battle", fight["logicSeed"]}, {"resultData", lie}})),
            GS_BATTLE_VERIFY_ERROR2);
  // The logic seed also names the fight that a report belongs to. This one is from the earlier
  // floor, so even an honest result is refused.
  const Value other = Value::map({{"battle", first["logicSeed"]}, {"resultData", report}});
  EXPECT_EQ(refusal("fightFinish", 0, other), GS_BATTLE_VERIFY_ERROR1) << "of another fight";
  const Value own = Value::map({{"battle", fight["logicSeed"]}, {"resultData", report}});
  const Value done = act("fightFinish", 0, own);
  EXPECT_EQ(done["data"]["res"]["result"]["win"].boolean(), session.simulator().result()->result == kBattleSideA);
  // A player who closed the game before the answer came reports the result once more, in a batch of its own.
  const double fought = held("won") + held("lost");
  // The repeated report arrives under a new number, so the stored answer of the last batch can't
  // serve it. The result itself must be remembered, and the counters must not move again.
  EXPECT_TRUE(act("fightFinish", 0, own)["data"]["res"] == done["data"]["res"]);
  EXPECT_EQ(held("won") + held("lost"), fought);
}

TEST_F(Grid, AFightIsLostAfterRepeatedFalseReports) {
  layRow({"ME_MM01_S1", "ME_Key"});
  const Value fight = act("fightBegin", 12)["data"]["res"];
  // The claim names side A as the winner, but its only input is that the player leaves.
  const Value claim =
      Value::map({{"result", kBattleSideA},
                  {"opData", writeFields(std::vector<RecordedInput>{{1, {player().roleId(), "Leave"}}})}});
  const Value report = Value::map({{"battle", fight["logicSeed"]}, {"resultData", claim}});
  for (int i = 0; i < 3; ++i)
    EXPECT_EQ(refusal("fightFinish", 0, report), GS_BATTLE_VERIFY_ERROR2) << "may be mistaken";
  // Three false reports are refused and leave the fight open. The fourth is accepted as a batch,
  // but it ends the fight as a defeat.
  EXPECT_FALSE(act("fightFinish", 0, report)["data"]["res"]["result"]["win"].boolean());
  EXPECT_EQ(held("lost"), 1);
}

}  // namespace
}  // namespace qel
