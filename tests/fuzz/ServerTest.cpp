// The server gets damaged requests and damaged stored data.
#include <gtest/gtest.h>

#include "common/Log.h"
#include "fuzz/Fuzz.h"
#include "fuzz/GrownServer.h"
#include "protocol/stage.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "server/features/ladder/LiveFight.h"

namespace qel {
namespace {

using namespace protocol::stage;

// Adds the means to send damaged requests, taps and fight reports to the grown server.
// `enterFight` starts a stage, and `setupOf` and `seedsOf` turn its answer into what a local
// battle needs.
class FuzzServer : public GrownServer {
 protected:
  FuzzServer() {
    Log::setSink([](auto, auto, auto) {});
  }
  ~FuzzServer() override { Log::setSink({}); }

  int tryOut(int opcode, const Value& params, const std::string& who = kAnn) {
    // Noted before the request is sent, so that a report during it names this request.
    Fuzz::noteTried(who + " asks " + std::to_string(opcode) + " " + writeJson(params));
    return code(opcode, params, who);
  }

  /// Either a tap that was really made, or a damaged one.
  BattleInput wildTap(const std::vector<RecordedInput>& real) {
    constexpr const char* kDeeds[] = {"ExertSkill", "ExertUniqueSkill", "SwitchTarget", "SpawnUnit", "ForceRefresh",
                                      "Auto",       "FinishTurn",       "TakeTime",     ""};
    // While nothing real is known, and otherwise once in three, the tap starts out blank with only
    // Ann's id.
    BattleInput tap = real.empty() || fuzz.randomBelow(3) == 0 ? BattleInput{kAnn} : fuzz.pick(real).input;
    if (fuzz.randomBelow(3) == 0) tap.op = fuzz.pick(kDeeds);
    // Three taps in four are damaged as plain values and read back, so wrong types have to pass
    // through `readFields` first.
    return readFields<BattleInput>(fuzz.randomBelow(4) ? fuzz.damaged(writeFields(tap)) : writeFields(tap));
  }
  Value enterFight() {
    // Refilled before each entry, so that earlier rounds can't use it up.
    change(kAnn, [](PlayerData& ann) { ann.set("player.bag.IR_Power.count", 300); });
    return ask(kEnterStage, Value::map({{"pointId", kPoint}}))["data"];
  }
  BattleSetup setupOf(const Value& fight) {
    return stageBattle(world(), testConfig().getRecordById("StagePoint", kPoint), fight["playerData"]);
  }
  static BattleSeeds seedsOf(const Value& fight) { return {fight["logicSeed"].integer(), fight["dataSeed"].integer()}; }

  static constexpr const char* kPoint = "M10P08";
  Fuzz fuzz;
};

TEST_F(FuzzServer, AnswersDamagedRequests) {
  for (int number = 1; fuzz.hasTime(); ++number) {
    // Requests spend and change what Ann has, so every 300th round gives it back, moves the clock
    // by a random amount and lets the server catch up.
    if (number % 300 == 0) {
      prepare();
      clock.advance(static_cast<double>(fuzz.randomBelow(100'000)));
      server->poll();
    }
    const HonestRequest& request = fuzz.pick(requests);
    const Value params = fuzz.damaged(json(request.params));
    // Refusals are fine here; only GS_SERVER_ERROR fails. One request in five comes from 3_1
    // instead of Ann.
    EXPECT_NE(tryOut(request.opcode, params, fuzz.randomBelow(5) ? kAnn : "3_1"), GS_SERVER_ERROR)
        << request.opcode << " " << writeJson(params).substr(0, 500);
  }
}

TEST_F(FuzzServer, AnswersDamagedFightReports) {
  while (fuzz.hasTime()) {
    const Value fight = enterFight();
    // Plays the fight locally with the setup and seeds of the server's answer. With Auto on it
    // runs to its end, and its input history serves as the honest report.
    BattleSession session(setupOf(fight), seedsOf(fight), BattleSession::Sends::Inputs);
    BattleInput plays{kAnn, "Auto"};
    plays.on = true;
    session.simulator().input(plays);
    session.simulator().run();
    const std::vector<RecordedInput> real = session.simulator().inputHistory();
    for (int report = 0; report < 3; ++report) {
      // Each of the three reports starts from the honest history again, with one to five wild taps
      // inserted.
      std::vector<RecordedInput> told = real;
      for (std::size_t wild = 1 + fuzz.randomBelow(5); wild > 0; --wild) {
        // Found anew for each tap, because inserting invalidates iterators. The + 1 allows the end
        // as a place and keeps the bound above zero when the history is empty.
        const auto place = told.begin() + static_cast<std::ptrdiff_t>(fuzz.randomBelow(told.size() + 1));
        // Four times in five the tap takes the frame of the one it precedes, which keeps the order
        // of frames. At the end there is none to read, so an edge value is used.
        const int frame = fuzz.randomBelow(5) && place != told.end() ? place->frame : fuzz.edgeValue().asInt();
        told.insert(place, {frame, wildTap(real)});
      }
      const Value result = Value::map({{"result", kBattleSideA}, {"opData", writeFields(told)}});
      const Value params = Value::map({{"pointId", kPoint}, {"battle", fight["logicSeed"]}, {"resultData", result}});
      EXPECT_NE(tryOut(kFinishStage, params), GS_SERVER_ERROR) << writeJson(params).substr(0, 2000);
    }
  }
}

TEST_F(FuzzServer, SurvivesDamagedTapsInLiveFights) {
  while (fuzz.hasTime()) {
    const Value data = enterFight();
    BattleSetup setup = setupOf(data);
    // Copied before `setup` is moved into the fight.
    const std::string rival = setup.playerB.id;
    LiveFight fight(std::move(setup), seedsOf(data), {rival}, {.ownTeams = fuzz.randomBelow(2) == 1});
    // Inputs that the fight has reported, from which `wildTap` draws. Empty at first, so the first
    // taps start out blank.
    std::vector<RecordedInput> seen;
    for (int frame = 0; frame < 6000 && !fight.isOver() && fuzz.hasTime(); ++frame) {
      const BattleInput tap = wildTap(seen);
      // Two taps in three name the current frame, the others an edge value. The id is always an
      // edge value.
      const int at = fuzz.randomBelow(3) ? frame : fuzz.edgeValue().asInt(), id = fuzz.edgeValue().asInt();
      Fuzz::noteTried("tap at " + std::to_string(at) + " " + writeJson(writeFields(tap)));
      fight.tap(kAnn, at, id, tap);
      // Mostly the true frame, but once in nine an edge value.
      fight.noteSignOfLife(kAnn, fuzz.randomBelow(9) ? frame : fuzz.edgeValue().asInt(), 0);
      fight.step();
      const LiveFrames news = fight.news();
      seen.insert(seen.end(), news.inputs.begin(), news.inputs.end());
    }
  }
}

/// The answer doesn't matter, as long as there is one.
TEST_F(FuzzServer, SurvivesDamagedStoredData) {
  // Each round damages this copy and stores the result over the whole branch, so damage from one
  // round isn't carried into the next.
  const Value whole = player().tree()["player"];
  while (fuzz.hasTime()) {
    Value other = fuzz.damaged(whole);
    if (!other.isMap()) continue;
    change(kAnn, [&](PlayerData& ann) { ann.set("player", other); });
    for (int i = 0; i < 20; ++i) {
      const HonestRequest& request = fuzz.pick(requests);
      tryOut(request.opcode, json(request.params));
    }
    server->poll();
  }
}

}  // namespace
}  // namespace qel
