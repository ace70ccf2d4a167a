// Measures how long a frame of the camp war's hall takes up to the draw call, zoomed out and zoomed in, with every seat
// taken and forty marching armies. Run the release build on a quiet machine.
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <functional>
#include <string>
#include <vector>

#include "common/Clock.h"
#include "config/Strings.h"
#include "engine/Atlas.h"
#include "engine/DrawList.h"
#include "engine/Stage.h"
#include "engine/net/LocalNetwork.h"
#include "qel/base/Client.h"
#include "qel/gameplay/campwar/view/CampWarHallWidget.h"
#include "server/core/LocalServer.h"

using namespace qel;

namespace {

constexpr const char* kHeroes[] = {"H002", "H007", "H008", "H009", "H011", "H012", "H014", "H015", "H016", "H019"};
constexpr int kArmies = 40;

// Gives a seat as many armies as it has room for, and one army where `room` is 0. The hero index
// moves on by 3 and wraps at 10, the length of kHeroes. As 3 and 10 share no factor, ten armies in
// a row have ten different heroes: place 24 begins with the indexes 4, 7, 0 and 3.
Value armiesOn(const SeatHall::Seat& seat, int place, double hp) {
  Value armies = Value::list();
  for (int i = 0; i < std::max(1, seat.room); ++i)
    armies.push(Value::map({{"hero", kHeroes[(place + 3 * i) % 10]}, {"hp", hp}, {"rid", std::to_string(place)}}));
  return armies;
}

/// Puts armies on every seat, and lets the others march.
void fill(CampWarGame& game, std::int64_t now) {
  game.sync(Value::map({{"gbPlayer", Value::map({{"playerInherit", Value::map({{"campId", "Group_1"}})}})}}));
  const SeatHall& hall = game.getHall();
  Value cells = Value::map(), marches = Value::map();
  const int seats = static_cast<int>(hall.seats().size());
  for (int place = 0; place < seats; ++place)
    cells.set(std::to_string(hall.seat(place).key),
              Value::map({{"campId", SeatHall::groupOf(place % SeatHall::kCamps + 1)},
                          {"armies", armiesOn(hall.seat(place), place, 0.8)}}));
  for (int army = 0; army < kArmies; ++army) {
    // Starts lie seven seats apart and wrap around: in a hall of 30 seats, army 5 would start on
    // 35 % 30 = 5.
    int place = army * 7 % seats;
    const int from = hall.seat(place).key;
    Value way = Value::list();
    // Follows the links in `next` for five steps. Adding `army` to `step` lets armies on the same
    // seat take different turnings. Every seat on the way needs a link, or the modulo would divide
    // by zero. `way` leaves out the starting seat and ends with the one in "toXy".
    for (int step = 0; step < 5; ++step) {
      const std::vector<int>& next = hall.seat(place).next;
      place = next[static_cast<std::size_t>(army + step) % next.size()];
      way.push(hall.seat(place).key);
    }
    // A march lasts 100 seconds. The 660 frames in main() advance the clock by 22 seconds, so the
    // armies are still on their way when the measurement ends.
    marches.set(std::to_string(army) + ":1", Value::map({{"fromXy", from},
                                                         {"toXy", hall.seat(place).key},
                                                         {"way", way},
                                                         {"hero", kHeroes[army % 10]},
                                                         {"campId", SeatHall::groupOf(army % SeatHall::kCamps + 1)},
                                                         {"startMillis", now},
                                                         {"endMillis", now + 100'000}}));
  }
  game.syncChanges(Value::map({{"cells", cells}, {"marches", marches}}));
}

}  // namespace

int main() {
  ManualClock clock;
  ConfigReader config;
  const Strings strings;
  LocalServer server(clock, config, strings, {.dataFile = ":memory:", .seed = 1});
  LocalNetwork network(server);
  Client client(
      {.clock = clock, .network = network, .config = &config, .strings = &strings, .startScene = "mainScene"});
  client.start();
  auto& game = client.world().get<CampWarGame>();
  fill(game, client.world().serverMillis());
  Node& screen = client.stage().root().make<Node>();
  screen.setSize({1136, 640});
  CampWarHallWidget hall(client, screen, {.game = &game, .touched = [](int) {}});

  DrawList list(std::make_shared<Atlas>());
  const auto millis = [](const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
  };
  // Clock and client move on by a thirtieth of a second however long the work really took, so slow
  // machines measure the same stretch of the march.
  const auto frame = [&] {
    clock.advance(1 / 30.0);
    client.step(1 / 30.0f);
    list.begin({1136, 640}, 1136, 640);
    client.stage().draw(list);
  };
  const auto watch = [&](const char* name) {
    std::vector<double> times;
    for (int i = 0; i < 300; ++i) times.push_back(millis(frame));
    // Of 300 sorted times, index 150 is the median and 297 the third slowest, so two stray frames
    // can't spoil the second figure.
    std::ranges::sort(times);
    std::printf("%s: %.2f ms in the middle, %.2f in the slowest hundredth (a frame has 33, ours are 3.3)\n", name,
                times[150], times[297]);
  };
  for (int i = 0; i < 30; ++i) frame();
  watch("from far");
  // Only the call itself is timed here. What it leaves for the next frames to do falls into the 30
  // uncounted ones.
  std::printf("  coming nearer: %.2f ms once\n", millis([&] { hall.setNear(true); }));
  // The first frames paint pictures, which is done only once and must not count.
  for (int i = 0; i < 30; ++i) frame();
  watch("from near");
  const SeatHall::Seat& seat = game.getHall().seat(24);
  // The new data comes in outside the timing, so the figure below holds the widget's work alone.
  // Place 5 instead of 24 changes the heroes too: the first is now H012, not H011.
  game.syncChanges(
      Value::map({{"cells", Value::map({{std::to_string(seat.key),
                                         Value::map({{"campId", "Group_3"}, {"armies", armiesOn(seat, 5, 1)}})}})}}));
  std::printf("  a seat taken: %.2f ms once\n", millis([&] { hall.refresh(); }));
  // The call before has already taken in the change, so this one shows what a refresh costs when
  // the data is the same.
  std::printf("  nothing new: %.2f ms\n", millis([&] { hall.refresh(); }));
}
