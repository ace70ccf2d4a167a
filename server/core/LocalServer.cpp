#include "server/core/LocalServer.h"

#include <unistd.h>

#include <stdexcept>

#include "server/core/CustomData.h"

namespace qel {

namespace {

std::uint64_t unguessableSeed() {
  std::uint64_t seed = 0;
  // Every request needs a new seed, and std::random_device would take a hundred times as long.
  if (getentropy(&seed, sizeof seed) != 0) throw std::runtime_error("No random numbers for a seed");
  return seed;
}

}  // namespace

LocalServer::LocalServer(Clock& clock, ConfigReader& config, const Strings& strings, const ServerSettings& settings)
    : _random(settings.seed ? settings.seed : unguessableSeed()),
      _database(settings.dataFile),
      _accounts(_database, clock, settings.passwordCost, settings.newAccountsPerDay),
      _login(_accounts, settings),
      _game(
          _database, _accounts, clock,
          [this, &clock, &config, &strings] { return std::make_unique<World>(clock, _random, config, strings); },
          settings) {
  // Each request gets new random numbers. Fights show the seeds that were drawn for them, and from enough of them a
  // player could work out all later draws, such as heroes and bets.
  if (!settings.seed)
    _renewRandom = _game.asked().connect([this](auto&&...) { _random = GeneralRandom(unguessableSeed()); });
  if (settings.onDevice) _login.setNames([this] { return _game.readAll("player.nickname"); });
  keepCustomData(_game);
  if (settings.features) settings.features(_game);
  _game.refuseDamagedData();
}

LocalServer::~LocalServer() = default;

}  // namespace qel
