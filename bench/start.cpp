// Measures how long a player waits for the first picture and for the login screen, and how long the longest frame keeps
// the main thread busy when home, the map and a fight open. Every frame is drawn offscreen, by other threads. Run the
// release build on a quiet machine.

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <functional>
#include <thread>
#include <vector>

#include "app/AutoPlayer.h"
#include "common/Clock.h"
#include "engine/Stage.h"
#include "engine/Window.h"
#include "engine/net/LocalNetwork.h"
#include "engine/sound/SoundPlayer.h"
#include "qel/base/Client.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/stage/api.h"
#include "qel/utils/LocalStorage.h"
#include "server/core/LocalServer.h"

using namespace qel;

namespace {

using Time = std::chrono::steady_clock;
constexpr float kFrame = 1 / 30.0f;

// Real time, which includes the sleep at the end of each frame. The busy time printed beside it
// comes from clock.workedMillis().
double millisSince(Time::time_point start) {
  return std::chrono::duration<double, std::milli>(Time::now() - start).count();
}

}  // namespace

int main() {
  const auto began = Time::now();
  SystemClock clock;
  ConfigReader config;
  const Strings strings;
  LocalServer server(clock, config, strings, {.dataFile = ":memory:", .onDevice = true});
  LocalNetwork network(server);
  Window window({.offscreen = true});
  SoundPlayer sound(SoundPlayer::Device::None);
  Client client({.clock = clock, .network = network, .sound = &sound, .config = &config, .strings = &strings});
  for (const char* off : {"closeStory", "closeGuide"}) client.storage().set(off, true);
  window.fit(client.stage());
  client.stage().setWatched(true);
  client.start();

  double longest = 0;
  // The player calls this for each frame it lets pass. `longest` covers the server, the client and
  // the drawing, and is taken before the sleep, so waiting for the next frame doesn't count.
  AutoPlayer player(client, [&] {
    const auto start = Time::now();
    const double before = clock.workedMillis();
    server.poll();
    client.step(kFrame);
    window.draw(client.stage());
    longest = std::max(longest, clock.workedMillis() - before);
    // The target is counted from this frame's own start. After 10 ms of work it sleeps for about
    // 23; after 50 ms it doesn't sleep at all, and later frames don't hurry to catch up.
    std::this_thread::sleep_until(start + std::chrono::duration<float>(kFrame));
  });
  player.run(kFrame);
  std::printf("first picture after %.0f ms, %.0f of them busy\n", millisSince(began), clock.workedMillis());
  player.wait("loginView");
  std::printf("entrance after %.0f ms, %.0f of them busy; longest frame %.0f ms\n", millisSince(began),
              clock.workedMillis(), longest);

  // Frames go on for a second after the view appears, so that late loading counts too. The result
  // is printed before the popups close; what closing them costs goes into `longest` as well, but
  // the next call sets that back to 0.
  const auto open = [&](const char* name, const char* view, const std::function<void()>& way) {
    longest = 0;
    way();
    player.wait(view);
    player.run(1);
    std::printf("%s: longest frame %.0f ms\n", name, longest);
    client.scene().popups().closeAllPopups();
    player.run(0.5);
  };
  // The order matters, because each step starts where the last one ended: this one waits for the
  // button that the next one taps, and the fight is opened from the map.
  open("login", "Raise the curtain", [&] { player.tap("That is me"); });
  open("home", "homeView", [&] { player.tap("Raise the curtain"); });
  open("map", "stageView", [&] { client.scene().pushView(Route::to(kStageView)); });
  open("fight", "battlePlayer", [&] { player.tap("next.btn_fight"); });
}
