// What one player of a live fight sends to the server: whatever it is, the other player's screen shows the server's
// fight. An input is a list of taps, {"wait": 30, "at": 90, "id": 1, "input": {"op": "SwitchTarget"}}, each with the
// frames that pass before it.
#include "server/features/ladder/LiveFight.h"

#include "fuzz/guided/Guided.h"
#include "qel/battle/interactor/RTPVPBattleDirector.h"
#include "server/LentSide.h"
#include "server/TestServer.h"

namespace qel {
namespace {

constexpr BattleSeeds kSeeds{.logic = 11, .ai = 3};

struct Ladder : TestServer {
  void TestBody() override {}

  BattleSetup onScreen() { return lentFight(server->game().world(), kAnn, kBob); }
  BattleSetup onServer() { return lentFightOnServer(server->game().world(), kAnn, kBob); }
  using TestServer::kAnn, TestServer::kBob;
};

Ladder& ladder() {
  static Ladder& one = *new Ladder;
  return one;
}

}  // namespace

std::vector<std::string> seeds() {
  LiveFight fight(ladder().onServer(), kSeeds, {Ladder::kAnn, Ladder::kBob}, {});
  while (!fight.isOver()) fight.step();
  Value taps = Value::list();
  int last = 0;
  for (const auto& [frame, input] : fight.battle().inputHistory()) {
    if (input.player != Ladder::kAnn) continue;
    taps.push(Value::map({{"at", frame}, {"id", 1}, {"input", writeFields(input)}, {"wait", frame - last}}));
    last = frame;
  }
  return {writeJson(taps)};
}

void tryOut(std::string_view input) {
  const JsonResult read = parseJson(input, kMessageLimits);
  if (!read || !read.value.isList()) return;
  LiveFight fight(ladder().onServer(), kSeeds, {}, {.ownTeams = read.value.size() % 2 == 1});
  const auto feed = std::make_shared<LiveFeed>();
  BattleSimulator screen(ladder().onScreen(), {.logic = kSeeds.logic});
  RTPVPBattleDirector director(screen, feed);
  const auto pass = [&](int frames) {
    for (; frames > 0 && !fight.isOver(); --frames) fight.step();
    const JsonResult news = parseJson(writeJson(writeFields(fight.news())));
    require(news && feed->syncFrameEvent(readFields<LiveFrames>(news.value)), "the other player hears of everything");
    director.displayToTheEnd();
    require(fight.noteSignOfLife(Ladder::kBob, screen.frame(), checksumOf(screen)), "both see the same fight");
  };
  for (const Value& tap : read.value.items()) {
    pass(std::clamp(tap["wait"].asInt(), 1, 300));
    fight.tap(Ladder::kAnn, tap["at"].asInt(), tap["id"].asInt(), readFields<BattleInput>(tap["input"]));
  }
  pass(300);
}

}  // namespace qel
