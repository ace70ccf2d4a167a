// Measures what a frame of a full battle costs up to the draw call: six heroes against six, played to the end by the
// computer. Run the release build on a quiet machine.
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <vector>

#include "battle/Teams.h"
#include "common/Clock.h"
#include "engine/Atlas.h"
#include "engine/DrawList.h"
#include "engine/Stage.h"
#include "engine/net/LocalNetwork.h"
#include "qel/base/Client.h"
#include "qel/battle/view/api.h"
#include "server/core/LocalServer.h"

using namespace qel;

int main() {
  ManualClock clock;
  ConfigReader config;
  const Strings strings;
  // The server keeps its data in memory, so no disk work disturbs the frames. The fixed seeds here
  // and in BattleSeeds let a run be repeated.
  LocalServer server(clock, config, strings, {.dataFile = ":memory:", .seed = 1});
  LocalNetwork network(server);
  Client client(
      {.clock = clock, .network = network, .config = &config, .strings = &strings, .startScene = "mainScene"});
  client.start();
  const auto session =
      std::make_shared<BattleSession>(battleOfHeroes(), BattleSeeds{1, 2}, BattleSession::Sends::Records);
  bool over = false;
  // The callback writes to `over` by reference and is what ends the loop below.
  playBattle(client, {.session = session, .seen = [&](const BattleEnd&) { over = true; }});

  DrawList list(std::make_shared<Atlas>());
  std::vector<double> steps, draws;
  const auto now = std::chrono::steady_clock::now;
  const auto millis = [](auto from, auto to) { return std::chrono::duration<double, std::milli>(to - from).count(); };
  while (!over) {
    // The clock moves by the same thirtieth of a second as the step. Game time is thus simulated,
    // and frames follow each other as fast as the processor allows.
    clock.advance(1 / 30.0);
    const auto start = now();
    client.step(1 / 30.0f);
    const auto stepped = now();
    list.begin({1136, 640}, 1136, 640);
    client.stage().draw(list);
    const auto drawn = now();
    steps.push_back(millis(start, stepped));
    draws.push_back(millis(stepped, drawn));
  }
  // Takes the times by value, because it sorts its own copy. It needs at least one time, for it
  // divides by the size and reads the last one. Of 3000 frames, the middle is index 1500 and the
  // slowest hundredth begins at index 2970.
  const auto report = [](const char* name, std::vector<double> times) {
    double sum = 0;
    for (const double time : times) sum += time;
    std::ranges::sort(times);
    std::printf("%s: %.2f ms on average, %.2f in the middle, %.2f in the slowest hundredth, %.1f at most\n", name,
                sum / times.size(), times[times.size() / 2], times[times.size() * 99 / 100], times.back());
  };
  std::printf("%zu frames\n", steps.size());
  report("step", steps);
  report("draw", draws);
}
