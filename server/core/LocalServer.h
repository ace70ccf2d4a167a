#pragma once

#include <functional>
#include <memory>
#include <string>

#include "common/Random.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/net/Network.h"
#include "server/core/GameServer.h"
#include "server/core/LoginService.h"

namespace qel {

struct ServerSettings {
  std::string dataFile = ":memory:";
  std::string name = "Lantern Row";
  // Of the login service, as clients reach it.
  std::string address = "http://local";
  // Of the game server.
  std::string host = "local";
  int port = 0;
  int passwordCost = 14;
  // New accounts that one address can make in a day; 0 for any number.
  int newcomers = 0;
  // Of the general generator, for worlds that are to be like the last one; with 0 nobody can foretell what it draws.
  std::uint64_t seed = 0;
  // Embedded in the only client that can reach it.
  bool onDevice = false;
  std::string announcement;
  std::string files;
  // Why nobody can play now.
  std::string closed;
  GameServer::Settings game;
  /// Brings the handlers; by default those of all features.
  std::function<void(Server&)> features = [](Server& server) { registerFeatures(server); };
};

/// The whole server: what the client embeds, what qel-server runs, what tests play against.
class LocalServer : public NetworkPeer {
 public:
  /// `config` and `strings` may be the client's own: both sides read the same tables.
  LocalServer(Clock& clock, ConfigReader& config, const Strings& strings, ServerSettings settings = {});
  ~LocalServer() override;

  GameServer& game() { return _game; }
  Accounts& accounts() { return _accounts; }

  void answer(const HttpRequest& request, std::function<void(const HttpAnswer&)> answered) override {
    _login.answer(request, answered);
  }
  void accept(std::unique_ptr<Channel> channel) override { _game.accept(std::move(channel)); }
  /// Once a frame.
  void poll() {
    _accounts.poll();
    _game.poll();
  }

 private:
  GeneralRandom _random;
  Database _database;
  Accounts _accounts;
  LoginService _login;
  GameServer _game;
  Connection _renewed;
};

}  // namespace qel
