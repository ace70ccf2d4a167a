#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/Stage.h"
#include "legs/World.h"

namespace qel {

class DiffParts;
class GameServerAgent;
class GameServerLink;
class GuideTargets;
class LocalStorage;
class QelSceneMediator;
class ViewRegistry;
struct Route;

/// One running client: its screen, its world, its systems, its views and its connection. Two of them know nothing of
/// each other.
///
/// All but the screen and the connection lives in a game, which reboot() ends and begins anew.
class Client {
 public:
  struct Setup {
    Clock& clock;
    std::unique_ptr<GameServerLink> link;
    std::uint64_t seed = 1;
    Size screen{1136, 640};
    /// Where settings and the like are kept; empty keeps them in memory.
    std::string storageFile;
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
  /// At the end of the frame everything begins again with the first scene. Safe in any callback.
  void reboot();

  Stage& stage() { return _stage; }
  World& world();
  GameServerAgent& gameServer() { return *_gameServer; }
  LocalStorage& storage() { return *_storage; }
  ViewRegistry& views();
  DiffParts& diffParts();
  /// What tutorials and tours find and press by name.
  GuideTargets& guideTargets();

  /// The one system or service of its kind, made from this client on first use. It ends with the game.
  template <class System>
  System& get() {
    if (void* found = find(typeid(System))) return *static_cast<System*>(found);
    auto system = std::make_shared<System>(*this);
    add(typeid(System), system, system.get());
    return *system;
  }
  /// Makes `System` once all features are registered, for those that listen from the start.
  template <class System>
  void startWith() {
    atStart([](Client& client) { client.get<System>(); });
  }
  void atStart(std::function<void(Client&)> callback);

  /// The scene on the screen.
  QelSceneMediator& scene();
  /// At the end of the frame; `first` is the view that the new scene opens, or nothing for its own.
  void switchScene(std::string_view name);
  void switchScene(std::string_view name, Route first);

  /// The asset version; 0 in a development build.
  int assetVersion() const { return _assetVersion; }
  void setAssetVersion(int version) { _assetVersion = version; }
  /// What the login says: account id, "_" and server id.
  const std::string& roleId() const { return _roleId; }
  void setRoleId(std::string id) { _roleId = std::move(id); }

 private:
  struct Game;
  void* find(std::type_index type) const;
  void add(std::type_index type, std::shared_ptr<void> owned, void* system);
  void begin();

  Setup _setup;
  GeneralRandom _random;
  Stage _stage;
  int _assetVersion = 0;
  std::string _roleId;
  std::unique_ptr<LocalStorage> _storage;
  std::unique_ptr<GameServerAgent> _gameServer;
  std::unique_ptr<Game> _game;
};

/// Calls features::NAME(client) for every line of src/features.inc.
void registerFeatures(Client& client);

}  // namespace qel
