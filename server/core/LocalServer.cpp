#include "server/core/LocalServer.h"

#include <unistd.h>

#include <stdexcept>

#include "protocol/Login.h"
#include "server/core/CustomData.h"

namespace qel {

namespace {

std::uint64_t unguessable() {
  std::uint64_t seed = 0;
  // Every request wants one, and std::random_device would take a hundred times as long.
  if (getentropy(&seed, sizeof seed) != 0) throw std::runtime_error("No random numbers for a seed");
  return seed;
}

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
  game.closed = !settings.closed.empty();
  return game;
}

}  // namespace

LocalServer::LocalServer(Clock& clock, ConfigReader& config, const Strings& strings, ServerSettings settings)
    : _random(settings.seed ? settings.seed : unguessable()),
      _database(settings.dataFile),
      _accounts(_database, clock, settings.passwordCost, settings.newcomers),
      _login(_accounts, loginSettings(settings)),
      _game(
          _database, _accounts, clock,
          [this, &clock, &config, &strings] { return std::make_unique<World>(clock, _random, config, strings); },
          gameSettings(settings)) {
  // Fights show what was drawn for them, and from enough draws all that follow can be worked out: casts, bets, boxes.
  // So no request goes on where others have looked.
  if (!settings.seed) _renewed = _game.asked().connect([this](auto&&...) { _random = GeneralRandom(unguessable()); });
  keepCustomData(_game);
  if (settings.features) settings.features(_game);
  _game.begin();
}

LocalServer::~LocalServer() = default;

}  // namespace qel
