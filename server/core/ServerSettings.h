#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "server/core/Server.h"

namespace qel {

/// What a server is told when it starts. All its parts read the same.
struct ServerSettings {
  std::string dataFile = ":memory:";
  std::string name = "Lantern Row";
  // Of the login service, as clients reach it.
  std::string address = "http://local";
  // Of the game server.
  std::string host = "local";
  int port = 0;
  // The number after the "_" of its role ids.
  int id = 1;
  int passwordCost = 14;
  // New accounts that one address can make in a day; 0 for any number.
  int newcomers = 0;
  // Milliseconds of each second for which one account may keep the server busy; 0 for any time.
  int share = 0;
  // Of the general generator, for worlds that are to be like the last one; with 0 nobody can foretell what it draws.
  std::uint64_t seed = 0;
  // Nobody but the player's own client reaches it, so nobody is asked for a password, and players are called like their
  // accounts. Elsewhere that name is half of what a login needs.
  bool onDevice = false;
  // Development alone: without a ticket, a connection may still play any role.
  bool openRoles = false;
  // East of UTC, for a world that is made now: one that exists keeps its own.
  int zoneMinutes = 8 * 60;
  std::string announcement;
  // The folder behind /files; none when empty.
  std::string files;
  // Which set of data files clients must have; 0 takes every client.
  int assetVersion = 0;
  // Why nobody can play now; empty when the house is open.
  std::string closed;
  /// Brings the handlers; by default those of all features.
  std::function<void(Server&)> features = [](Server& server) { registerFeatures(server); };
};

}  // namespace qel
