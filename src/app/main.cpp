#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <stdexcept>
#include <string>
#include <vector>

#include "app/Options.h"
#include "common/Clock.h"
#include "common/Log.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/ImageFile.h"
#include "engine/Pictures.h"
#include "engine/Window.h"
#include "engine/net/LocalNetwork.h"
#include "qel/base/Client.h"
#include "server/core/LocalServer.h"

namespace qel {
namespace {

/// Where saved games, settings and logs are kept.
std::string writableFolder(const Options& options) {
  if (!options.folder.empty()) return options.folder + "/";
  const char* data = std::getenv("XDG_DATA_HOME");
  const char* home = std::getenv("HOME");
  return (data && *data ? std::string(data) : std::string(home ? home : ".") + "/.local/share") + "/lampside/";
}

void save(Window& window, const std::string& path) {
  if (!writePng(path, window.screenshot())) throw std::runtime_error("The picture " + path + " can't be written");
  std::cout << path << std::endl;
}

int play(const Options& options) {
  const std::string folder = writableFolder(options);
  std::filesystem::create_directories(folder);
  Log::setFolder(folder + "log");

  // Without a display nobody waits for real time, and every run is alike.
  SystemClock real;
  ManualClock stepped;
  Clock& clock = options.offscreen ? static_cast<Clock&>(stepped) : real;
  ConfigReader config;
  const Strings strings;
  LocalServer server(clock, config, strings, {.dataFile = options.offscreen ? ":memory:" : folder + "server.db"});
  LocalNetwork network(server);
  Window window({.width = options.width,
                 .height = options.height,
                 .offscreen = options.offscreen,
                 .fullscreen = options.fullscreen});
  Client client({.clock = clock,
                 .network = network,
                 .config = &config,
                 .strings = &strings,
                 .seed = options.seed,
                 .storageFile = options.offscreen ? "" : folder + "settings.db",
                 .startScene = options.scene});
  const Connection lifecycle = window.lifecycle().connect([](Lifecycle change) {
    if (change == Lifecycle::ResignActive || change == Lifecycle::LowMemory) Pictures::collect();
  });
  client.start();
  constexpr float kFrame = 1 / 30.0f;
  for (int frame = 1; window.handleEvents(client.stage()); ++frame) {
    const float seconds = options.offscreen ? kFrame : window.waitForFrame();
    if (options.offscreen) stepped.advance(seconds);
    server.poll();
    client.step(seconds);
    const bool last = options.frames > 0 && frame >= options.frames;
    if (!options.offscreen || last) window.draw(client.stage());
    if (!last) continue;
    if (!options.picture.empty()) save(window, options.picture);
    break;
  }
  return 0;
}

}  // namespace
}  // namespace qel

int main(int count, char** arguments) {
  try {
    const auto options = qel::Options::read(std::vector<std::string>(arguments + 1, arguments + count));
    if (options.help) {
      std::cout << qel::Options::usage();
      return 0;
    }
    return qel::play(options);
  } catch (const std::exception& error) {
    std::cerr << "qel: " << error.what() << std::endl;
    return 1;
  }
}
