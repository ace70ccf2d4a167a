#include "server/core/LocalServer.h"

#include "protocol/Login.h"
#include "server/core/CustomData.h"

namespace qel {

namespace {

LoginService::Settings loginSettings(const ServerSettings& settings) {
  LoginService::Settings login;
  login.address = settings.address;
  login.assetVersion = settings.game.assetVersion;
  login.onDevice = settings.onDevice;
  login.announcement = settings.announcement;
  login.files = settings.files;
  login.closed = settings.closed;
  login.servers.push(Value::map({{"recommend", 1},
                                 {"sec", settings.game.id},
                                 {"ip", settings.host},
                                 {"port", settings.port},
                                 {"name", settings.name},
                                 {"state", static_cast<int>(ServerState::kGreen)},
                                 {"onlineFull", 0},
                                 {"version", settings.game.assetVersion}}));
  return login;
}

GameServer::Settings gameSettings(const ServerSettings& settings) {
  GameServer::Settings game = settings.game;
  game.onDevice = settings.onDevice;
  return game;
}

}  // namespace

LocalServer::LocalServer(Clock& clock, ConfigReader& config, const Strings& strings, ServerSettings settings)
    : _random(settings.seed ? settings.seed : static_cast<std::uint64_t>(clock.wallMillis())),
      _database(settings.dataFile),
      _accounts(_database, clock, settings.passwordCost),
      _login(_accounts, loginSettings(settings)),
      _game(
          _database, _accounts, clock,
          [this, &clock, &config, &strings] { return std::make_unique<World>(clock, _random, config, strings); },
          gameSettings(settings)) {
  keepCustomData(_game);
  if (settings.features) settings.features(_game);
}

LocalServer::~LocalServer() = default;

}  // namespace qel
