#include <pwd.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <memory>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "app/AutoPlayer.h"
#include "app/Monkey.h"
#include "app/Options.h"
#include "app/StartProblem.h"
#include "app/Tour.h"
#include "common/Clock.h"
#include "common/File.h"
#include "common/Log.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/Device.h"
#include "engine/ImageFile.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/Window.h"
#include "engine/net/LocalNetwork.h"
#include "engine/net/SocketNetwork.h"
#include "engine/sound/SoundPlayer.h"
#include "engine/widgets/Label.h"
#include "legs/TimeUtil.h"
#include "qel/base/Client.h"
#include "qel/base/Events.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/debug/api.h"
#include "qel/gameupdate/EarlierDownloads.h"
#include "qel/gameupdate/GameUpdater.h"
#include "qel/utils/LocalStorage.h"
#include "server/core/LocalServer.h"
#include "server/features/debug/DebugOperations.h"

namespace qel {
namespace {

/// Scripts and services may start us without HOME.
std::string homeFolder() {
  if (const char* home = std::getenv("HOME"); home && *home) return home;
  const passwd* user = getpwuid(getuid());
  return user ? user->pw_dir : ".";
}

/// Where saved games, settings and logs are kept.
std::string writableFolder(const Options& options) {
  if (!options.folder.empty()) return options.folder + "/";
  const char* data = std::getenv("XDG_DATA_HOME");
  return (data && *data ? data : homeFolder() + "/.local/share") + "/lampside/";
}

/// On a machine without a display, lets the game play a demonstration and write pictures of it.
void showWithoutDisplay(Options& options) {
  const auto given = [](const char* name) {
    const char* value = std::getenv(name);
    return value && *value;
  };
  if (options.offscreen || given("DISPLAY") || given("WAYLAND_DISPLAY") || given("SDL_VIDEODRIVER")) return;
  options.offscreen = true;
  if (!options.tour.empty() || options.monkey || options.frames) return;
  options.tour = dataPath("tours/demo.json");
  options.out = "out/demo";
  std::cout << "There is no display, so the game shows itself in pictures:" << std::endl;
}

void registerAll(Server& server, bool debug) {
  registerFeatures(server);
  if (debug) server.get<DebugOperations>().allow();
}

/// The client with its window and, unless it plays on another server, its own server.
class Program {
 public:
  /// `fetched` is the folder of the data files in use, if an update brought them, or else empty.
  Program(const Options& options, std::string fetched);
  /// True when the program should begin anew, with data files that were just updated.
  bool play();

 private:
  /// Whether time goes on by frames instead of by the clock. Without a display nobody waits for real time, and every
  /// run is alike. A server elsewhere keeps its own time, though.
  bool stepsTime() const { return _options.offscreen && _options.server.empty(); }
  Clock& clock() { return stepsTime() ? static_cast<Clock&>(_stepped) : _real; }
  static constexpr float kFrame = 1 / 30.0f;

  void requireLayouts();
  void reportDeadLinks();
  void removeEarlierDownloads();
  void playWindow();
  void trustData();
  void runOrRecover(const std::function<void()>& part);
  void playTour();
  void playMonkey();
  void step(float seconds);
  bool photograph(const std::string& file);
  void savePicture(const std::string& file);

  const Options& _options;
  // The folder of data files that an update brought; empty once they have proved to work.
  std::string _fetched;
  SystemClock _real;
  ManualClock _stepped;
  ConfigReader _config;
  const Strings _strings;
  // Null when the player is on another server.
  std::unique_ptr<LocalServer> _server;
  std::unique_ptr<Network> _network;
  Window _window;
  SoundPlayer _sound;
  Client _client;
  AutoPlayer _player;
  Connection _lifecycle, _cleaning;
  bool _beginsAnew = false;
};

/// A saved player goes on from today; a fresh one always begins on the same day.
ManualClock steppedClock(const Options& options) {
  return options.folder.empty() ? ManualClock() : ManualClock(SystemClock().wallMillis());
}

/// Each start has another seed, and so other names and tips, unless it has to be like the last one. The digits of the
/// time are reversed, because the last ones change most.
std::uint64_t seedOf(const Options& options) {
  if (options.seed) return *options.seed;
  if (options.offscreen) return 1;
  const std::string seconds = std::to_string(SystemClock().wallMillis() / 1000);
  return std::stoull(std::string(seconds.rbegin(), seconds.rend()).substr(0, 7));
}

bool keepsNothing(const Options& options) { return options.offscreen && options.folder.empty(); }

/// The path of a file in the writable folder, or `otherwise` when nothing is kept.
std::string fileIn(const Options& options, const std::string& name, const std::string& otherwise) {
  return keepsNothing(options) ? otherwise : writableFolder(options) + name;
}

std::string serverOf(const Options& options) { return options.server.empty() ? Client::kOwnServer : options.server; }

/// Where files are kept that the server names, such as pictures of posters; empty when nothing is kept.
std::string downloadFolder(const Options& options) { return fileIn(options, downloadsOf(serverOf(options)), ""); }

/// On another server, puts the data files that came from there in place of those that came with the program, unless a
/// folder was chosen by hand. Returns their folder; empty when there are none.
std::string takeNewestData(const Options& options) {
  const std::string downloads = downloadFolder(options);
  if (options.server.empty() || downloads.empty() || !options.data.empty() || std::getenv("QEL_DATA")) return {};
  const std::string newest = assetsToPlay(downloads, assetVersionOf(dataPath("")));
  if (!newest.empty()) setDataFolder(newest);
  return newest;
}

/// False with a tour, a monkey or a picture: those end with an exception, so that a developer sees the fault.
bool isNormalPlay(const Options& options) { return options.tour.empty() && !options.monkey && options.picture.empty(); }

/// Counts the starts whose good end is not known, because a crash or a game that hangs can't be caught. A computer that
/// loses its power looks the same, so one more start is tried.
void countStart(const std::string& fetched) {
  const int open = unfinishedStarts(fetched);
  if (open > 1) throw std::runtime_error("Two starts in a row came to no good end");
  noteUnfinishedStarts(fetched, open + 1);
}

/// The data files of an update may be the reason for an error that ends the game. Then they are given up, and the game
/// begins anew with those that came with it, because installing it anew would not help. Returns whether it begins anew.
bool giveUpFetchedData(const Options& options, const std::string& fetched, const std::exception& error) {
  if (fetched.empty() || !isNormalPlay(options)) return false;
  if (dynamic_cast<const WindowError*>(&error)) {
    noteUnfinishedStarts(fetched, std::max(unfinishedStarts(fetched) - 1, 0));
    return false;
  }
  Log("app").error("The data files in {} are left for those that came with the game: {}", fetched, error.what());
  return giveUpAssets(downloadFolder(options), fetched);
}

/// The time zone of the local server, in minutes: that of the device. Where nothing is kept it is the default, so that
/// every run is alike.
int zoneMinutes(const Options& options) {
  return keepsNothing(options) ? ServerSettings().zoneMinutes : TimeUtil::calcLocalUTCDiff() / 60;
}

Program::Program(const Options& options, std::string fetched)
    : _options(options),
      _fetched(std::move(fetched)),
      _stepped(steppedClock(options)),
      _server(
          options.server.empty()
              ? std::make_unique<LocalServer>(
                    clock(), _config, _strings,
                    ServerSettings{.dataFile = fileIn(options, "server.db", ":memory:"),
                                   .seed = stepsTime() ? static_cast<std::uint64_t>(clock().wallMillis()) : 0,
                                   .onDevice = true,
                                   .zoneMinutes = zoneMinutes(options),
                                   .features = [debug = options.debug](Server& server) { registerAll(server, debug); }})
              : nullptr),
      _network(_server ? std::unique_ptr<Network>(std::make_unique<LocalNetwork>(*_server))
                       : std::make_unique<SocketNetwork>()),
      _window({.width = options.width,
               .height = options.height,
               .offscreen = options.offscreen,
               .fullscreen = options.fullscreen,
               .insetLeft = options.inset,
               .insetRight = options.inset}),
      _sound(options.offscreen ? SoundPlayer::Device::None : SoundPlayer::Device::Speakers),
      _client({.clock = clock(),
               .network = *_network,
               .sound = &_sound,
               // With --debug the client has its own tables, so that changes to them don't reach the server's rules.
               .config = options.debug ? nullptr : &_config,
               .strings = &_strings,
               .seed = seedOf(options),
               .versionService = serverOf(options),
               .storageFile = fileIn(options, "settings.db", ""),
               .folder = keepsNothing(options) ? "" : writableFolder(options),
               .downloads = downloadFolder(options),
               .assetVersion = assetVersionOf(dataPath("")),
               .relaunch = [this] { _beginsAnew = true; },
               .features =
                   [debug = options.debug](Client& client) {
                     registerFeatures(client);
                     if (debug) showDebugBox(client);
                   }}),
      _player(_client, [this] { step(kFrame); }),
      _lifecycle(_window.lifecycle().connect([this](Lifecycle change) {
        if (change == Lifecycle::ResignActive || change == Lifecycle::LowMemory) Pictures::freeUnused();
        if (change == Lifecycle::Background || change == Lifecycle::Foreground)
          _sound.setSilent(change == Lifecycle::Background);
        if (change == Lifecycle::ResignActive) _client.world().dispatch(EVT_RESIGN_ACTIVE);
        if (change == Lifecycle::BecomeActive) _client.world().dispatch(EVT_BECOME_ACTIVE);
      })) {}

void Program::step(float seconds) {
  if (stepsTime())
    _stepped.advance(seconds);
  else if (_options.offscreen)
    std::this_thread::sleep_for(std::chrono::duration<float>(seconds));
  if (_server) _server->poll();
  _client.step(seconds);
}

/// Writes a picture of the screen. The stage counts as not watched meanwhile, so that all scenery is drawn completely;
/// in a window some of it may still be a sketch.
bool Program::photograph(const std::string& file) {
  _client.stage().setWatched(false);
  _window.draw(_client.stage());
  _client.stage().setWatched(!_options.offscreen);
  return writePng(file, _window.screenshot());
}

/// Writes a picture of the screen and prints its file name. Throws when the file can't be written.
void Program::savePicture(const std::string& file) {
  if (!photograph(file)) throw std::runtime_error("The picture " + file + " can't be written");
  std::cout << file << std::endl;
}

bool Program::play() {
  Device::setScreenshotSaver([this](const std::string& path) { return photograph(path); });
  _window.fit(_client.stage());
  _client.stage().setWatched(!_options.offscreen);
  _client.start();
  requireLayouts();
  reportDeadLinks();
  removeEarlierDownloads();
  // SDL turns these signals into a closed window, which only playWindow() notices.
  if (!_options.tour.empty() || _options.monkey)
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, SIG_DFL);
  if (!_options.tour.empty()) playTour();
  if (_options.monkey) playMonkey();
  if (_options.tour.empty() && !_options.monkey) playWindow();
  if (!_options.picture.empty()) savePicture(_options.picture);
  Device::setScreenshotSaver({});
  return _beginsAnew;
}

/// Missing files are told at the start, and not to a player who opens their screen in the middle of the game.
void Program::requireLayouts() {
  for (const ViewInfo* view : _client.views().all())
    if (!view->layout.empty() && !hasLayout(view->layout))
      throw std::runtime_error("There is no layout " + view->layout + " in " + dataPath("asset/ui"));
}

/// An update may bring links to screens that this program doesn't know. The search takes a moment, so it runs only
/// once for each version.
void Program::reportDeadLinks() {
  constexpr const char* kSought = "linksSought";
  const int version = _client.assetVersion();
  if (version == 0 || _client.storage().integer(kSought) == version) return;
  _client.storage().set(kSought, version);
  for (const auto& [link, place] : _client.views().deadLinks(_config))
    Log("app").warn("{} has the link \"{}\", which opens nothing", place, link);
}

/// Removes once what earlier programs have fetched into the player's folder.
void Program::removeEarlierDownloads() {
  constexpr const char* kRemoved = "earlierDownloadsRemoved";
  if (keepsNothing(_options) || _client.storage().boolean(kRemoved)) return;
  const auto files = std::make_shared<EarlierDownloads>(writableFolder(_options), !_options.folder.empty());
  _cleaning = _client.stage().scheduler().every(0, [this, files](float) {
    if (files->removeSome()) return;
    _client.storage().set(kRemoved, true);
    _cleaning.disconnect();
  });
}

/// Runs a part of the game, and after an exception leads the player home instead of ending the program. Only without
/// the file of the server's data nobody can play on.
void Program::runOrRecover(const std::function<void()>& part) {
  try {
    part();
  } catch (const DatabaseError&) {
    throw;
  } catch (const std::exception& error) {
    _client.recover(error);
  }
}

/// The data files of an update have proved to work: no later crash is blamed on them.
void Program::trustData() {
  if (!_fetched.empty()) noteUnfinishedStarts(std::exchange(_fetched, {}), 0);
}

void Program::playWindow() {
  // Seconds without an exception after which the data files count as working.
  constexpr float kCalm = 60;
  Label* rate = nullptr;
  if (_options.showRate) {
    rate = &_client.stage().root().make<Label>("", TextStyle{.size = 18, .outlineWidth = 1.5f});
    rate->setAnchor({0, 0}).setPosition(8, 4).setZ(1'000'000);
  }
  float waited = 0;
  int counted = 0;
  bool open = true;
  for (int frame = 1; !_beginsAnew; ++frame) {
    runOrRecover([this, &open] { open = _window.handleEvents(_client.stage()); });
    if (!open) break;
    const float seconds = _options.offscreen ? kFrame : _window.waitForFrame();
    waited += seconds;
    if (++counted == 30 && rate) rate->setText(numberText(std::round(30 / waited)));
    if (counted == 30) {
      waited = 0;
      counted = 0;
    }
    runOrRecover([this, seconds] { step(seconds); });
    if (_client.secondsSinceFailure() > kCalm) trustData();
    if (!_options.offscreen) _window.draw(_client.stage());
    if (frame == _options.frames) break;
  }
  // Whoever closes the window loses nothing: screens hand over what they still hold, and the server takes it.
  runOrRecover([this] { _client.world().dispatch(EVT_RESIGN_ACTIVE); });
  for (int frame = 0; frame < 5; ++frame) runOrRecover([this] { step(kFrame); });
  // The player's own server ends with the window, too, so it has to see now that he leaves.
  runOrRecover([this] { _client.gameServer().closeConnect(); });
  for (int frame = 0; frame < 2; ++frame) runOrRecover([this] { step(kFrame); });
  if (!_client.hasFailed()) trustData();
}

void Program::playTour() {
  const Tour tour = Tour::read(_options.tour);
  std::filesystem::create_directories(_options.out);
  // In a tour with a new player, stories and tutorials are off, because they would stop it.
  if (keepsNothing(_options))
    for (const char* off : {"closeStory", "closeGuide"}) _client.storage().set(off, true);
  tour.play(_player, {.shot = [this](const std::string& file) { savePicture(_options.out + "/" + file); },
                      .have =
                          [this](std::string_view path, const Value& value) {
                            PlayerData* player = _server ? _server->game().player(_client.roleId()) : nullptr;
                            if (!player) throw std::runtime_error("nobody is logged in");
                            player->set(path, value);
                          }});
}

void Program::playMonkey() {
  std::filesystem::create_directories(_options.out);
  std::ofstream actions(_options.out + "/monkey.txt");
  Monkey(_player, *_options.monkey, [&](const std::string& action) {
    actions << action << std::endl;
  }).play(_options.taps);
  std::cout << "The game survived " << _options.taps << " taps" << std::endl;
}

/// Tells why the game has ended: in the terminal, and for players in a window. Returns the program's exit code.
int endWith(const std::exception& error, const Options& options) {
  std::cerr << "qel: " << error.what() << std::endl;
  // The tour is at fault and not the game, so there is nothing to explain to a player.
  if (dynamic_cast<const TourError*>(&error)) return 1;
  try {
    const Strings strings;
    const std::string problem = startProblem(strings, error, writableFolder(options));
    std::cerr << problem << std::endl;
    if (!options.offscreen && options.tour.empty() && !options.monkey) showProblem(problem, options, strings);
  } catch (const std::exception&) {
    // There is no display to show the problem on, or nothing to show it with.
  }
  return 1;
}

}  // namespace
}  // namespace qel

#ifdef __SANITIZE_ADDRESS__
// The leak checker can't name what the graphics driver keeps once the driver is unloaded, and would blame us.
extern "C" int dlclose(void*) noexcept { return 0; }
#endif

int main(int count, char** arguments) {
  bool again = false;
  std::string fetched;
  qel::Options options;
  try {
    options = qel::Options::read(std::vector<std::string>(arguments + 1, arguments + count));
    // A wrong folder on the command line is a slip of the user, and no broken game.
    if (!options.data.empty()) {
      qel::setDataFolder(options.data);
      qel::requireData();
    }
  } catch (const std::exception& error) {
    std::cerr << "qel: " << error.what() << std::endl;
    return 1;
  }
  if (options.help) {
    std::cout << qel::Options::usage();
    return 0;
  }
  try {
    qel::requireData();
    for (const char* seen : {"asset", "art"})
      if (qel::dataFiles(seen).empty()) throw std::runtime_error("There is nothing in " + qel::dataPath(seen));
    qel::showWithoutDisplay(options);
    // setFolder also makes the player's folder. If that fails, opening the file of the server's data tells the reason.
    // Without a file for the log only warnings are written, because the rest would stand between the names of the
    // pictures.
    if (qel::keepsNothing(options))
      qel::Log::setLevel(qel::LogLevel::Warn);
    else
      qel::Log::setFolder(qel::writableFolder(options) + "log");
    fetched = qel::takeNewestData(options);
    if (!fetched.empty()) qel::requireIntact(fetched);
    if (!fetched.empty() && qel::isNormalPlay(options)) qel::countStart(fetched);
    qel::ConfigReader().requireTables();
    again = qel::Program(options, fetched).play();
  } catch (const std::exception& error) {
    again = qel::giveUpFetchedData(options, fetched, error);
    if (!again) return qel::endWith(error, options);
  }
  if (again) execv("/proc/self/exe", arguments);
}
