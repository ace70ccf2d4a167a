#pragma once

#include <functional>
#include <memory>

#include "common/Random.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/net/Network.h"
#include "server/core/GameServer.h"
#include "server/core/LoginService.h"
#include "server/core/ServerSettings.h"

namespace qel {

/// The whole server: what the client embeds, what qel-server runs, what tests play against.
class LocalServer : public NetworkPeer {
 public:
  /// `config` and `strings` may be the client's own: both sides read the same tables.
  LocalServer(Clock& clock, ConfigReader& config, const Strings& strings, const ServerSettings& settings = {});
  ~LocalServer() override;

  GameServer& game() { return _game; }
  Accounts& accounts() { return _accounts; }

  void answer(const HttpRequest& request, std::function<void(const HttpAnswer&)> answered) override {
    _login.answer(request, answered);
  }
  void accept(std::unique_ptr<Channel> channel) override { _game.accept(std::move(channel)); }
  /// Call it once a frame.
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
  // Seeds `_random` anew at each request.
  Connection _renewRandom;
};

}  // namespace qel
