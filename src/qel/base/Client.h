#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "common/OneOfEach.h"
#include "common/Value.h"
#include "engine/Stage.h"
#include "legs/World.h"

namespace qel {

class GameServerAgent;
class GuideTargets;
class LocalStorage;
class Network;
class ConfigReader;
class Strings;
class Curtains;
class PopupViewGroup;
class QelSceneMediator;
class SoundPlayer;
class ViewRegistry;
struct Route;
enum class ScreenLayer;

/// One running client: screen, world, systems, views and connection. Several in one program are independent.
///
/// All but the screen and the connection belongs to a game, which reboot() ends and begins anew.
class Client {
 public:
  /// The address of the server in this program, on which players are at home.
  static constexpr const char* kOwnServer = "http://local";

  struct Setup {
    Clock& clock;
    /// Real sockets, or the embedded server.
    Network& network;
    /// Null for silence.
    SoundPlayer* sound = nullptr;
    /// Tables and texts to share with other clients, because reading them takes a moment; null reads them anew.
    ConfigReader* config = nullptr;
    const Strings* strings = nullptr;
    std::uint64_t seed = 1;
    Size screen{1136, 640};
    /// Where the login begins: it answers with the newest version and the address of the login service.
    std::string versionService = kOwnServer;
    /// Where settings and the like are kept; empty keeps them in memory.
    std::string storageFile;
    /// Where the player's pictures are kept; without it there are none.
    std::string folder;
    /// Where files from the server are kept; without it nothing can be downloaded.
    std::string downloads;
    /// The version of the data files; 0 in a development build.
    int assetVersion = 0;
    /// Begins the whole program anew, with data files that were just updated; without it the game reboots.
    std::function<void()> relaunch;
    /// Registers the features, for every game anew; by default all of src/features.inc.
    std::function<void(Client&)> features;
    /// Opened by start() and after a reboot.
    std::string startScene = "launchScene";
  };

  explicit Client(Setup setup);
  ~Client();
  Client(const Client&) = delete;
  Client& operator=(const Client&) = delete;

  void start();
  /// One frame: what came from the server, then everything that moves.
  void step(float seconds);
  /// Goes on after an exception that was caught in a frame. The player is told, and is on the home screen again; on
  /// the login screen when a message of the server was to blame, or when the home screen has thrown, too. The third
  /// exception in a row is thrown on.
  void recover(const std::exception& error);
  /// Seconds of play since the last exception, or since the start. Time on the login screens doesn't count.
  float secondsSinceFailure() const { return _sinceFailure; }
  /// Whether recover() was ever called.
  bool hasFailed() const { return _failures > 0; }
  /// At the end of the frame everything begins again with the first scene. Safe in any callback.
  void reboot();
  /// Starts the whole program anew, with data files that were just updated; see Setup::relaunch.
  void relaunch();

  Stage& stage() { return _stage; }
  Clock& clock() { return _setup.clock; }
  Network& network() { return _setup.network; }
  SoundPlayer* sound() { return _setup.sound; }
  const std::string& versionService() const { return _setup.versionService; }
  bool isAtHome() const { return _setup.versionService == kOwnServer; }
  const std::string& folder() const { return _setup.folder; }
  const std::string& downloads() const { return _setup.downloads; }
  World& world();
  /// Takes over what an answer or a push says about the player's data ("d", "del"), and then tells the screens.
  void synchronize(const Value& answer);
  /// Sets the function that changes the player's data for synchronize(), because the framework knows no model of the
  /// player.
  void takePlayerDataWith(std::function<void(const Value& answer)> taker);
  GameServerAgent& gameServer() { return *_gameServer; }
  LocalStorage& storage() { return *_storage; }
  ViewRegistry& views();
  /// What tutorials and tours find and press by name.
  GuideTargets& guideTargets();

  /// The one system or service of its kind, made from this client on first use. It ends with the game.
  template <class System>
  System& get() {
    return systems().get<System>(*this);
  }
  /// Makes `System` once all features are registered, for systems that listen to events from the start.
  template <class System>
  void startWith() {
    atStart([](Client& client) { client.get<System>(); });
  }
  void atStart(std::function<void(Client&)> callback);

  /// The scene on the screen.
  QelSceneMediator& scene();
  bool hasScene() const;
  /// Whether another scene than the first one is on the screen, which has the login.
  bool isInGame() const;
  /// Changes the scene behind the curtains, at the end of a frame. `first` is the view that the new scene opens.
  /// Without `first` the scene chooses one.
  void switchScene(std::string_view name);
  void switchScene(std::string_view name, Route first);

  /// Opens a link's route as its view type says, in its scene.
  void open(const Route& route);
  /// Popups over everything that stay when scenes and views change; see PopupOptions::overAll.
  PopupViewGroup& alerts();
  /// What hides the screen while it changes.
  Curtains& curtains();

  /// The asset version; 0 in a development build.
  int assetVersion() const { return _setup.assetVersion; }
  void setAssetVersion(int version) { _setup.assetVersion = version; }
  /// Account id, "_" and server id, as the login has said them.
  const std::string& roleId() const { return _roleId; }
  void setRoleId(std::string id);
  /// The role id as it stands in the keys of notes on this device. Every server counts its accounts from the same
  /// number, so on another server than the player's own it has "@" behind it, and the time when the player was created.
  const std::string& noteId() const { return _noteId; }
  void setNoteId(std::string id) { _noteId = std::move(id); }

 private:
  struct Game;
  friend Node& screenLayer(Client& client, ScreenLayer layer);
  OneOfEach& systems();
  void beginGame();
  void beginAnew();
  void enterScene(const Route& first, std::string_view name);

  Setup _setup;
  std::unique_ptr<ConfigReader> _ownConfig;
  std::shared_ptr<Strings> _ownStrings;
  GeneralRandom _random;
  std::string _roleId, _noteId;
  std::unique_ptr<LocalStorage> _storage;
  std::unique_ptr<GameServerAgent> _gameServer;
  std::unique_ptr<Game> _game;
  bool _rebooting = false;
  // Exceptions that recover() got in a row.
  int _failures = 0;
  // Seconds, see secondsSinceFailure().
  float _sinceFailure = 0;
  // Destroyed first, because the nodes on it use all of the above.
  Stage _stage;
};

/// Calls features::NAME(client) for every line of src/features.inc.
void registerFeatures(Client& client);

}  // namespace qel
