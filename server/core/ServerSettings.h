#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "server/core/Server.h"

namespace qel {

/// The settings with which a server starts.
struct ServerSettings {
  std::string dataFile = ":memory:";
  std::string name = "Lantern Row";
  // The URL at which clients reach the login service.
  std::string address = "http://local";
  // Where clients reach the game server.
  std::string host = "local";
  int port = 0;
  // The server's number, which stands after the "_" in role ids.
  int id = 1;
  int passwordCost = 14;
  // New accounts that one address can make in a day; 0 for any number.
  int newAccountsPerDay = 0;
  // Milliseconds of each second for which one account may keep the server busy; 0 for any time.
  int share = 0;
  // Seeds the random numbers, for worlds that have to come out the same each time. With 0 nobody can foretell them.
  std::uint64_t seed = 0;
  // Only the player's own client can reach the server. So logins need no password, and new players get the name of
  // their account. On other servers that name stays secret, because it is half of what a login needs.
  bool onDevice = false;
  // Development alone: without a ticket, a connection may still play any role.
  bool openRoles = false;
  // Minutes east of UTC for a new world. One that exists keeps its own time zone.
  int zoneMinutes = 8 * 60;
  std::string announcement;
  // The folder behind /files; none when empty.
  std::string files;
  // Which set of data files clients must have; 0 takes every client.
  int assetVersion = 0;
  // Why nobody can play now; empty when players can log in.
  std::string closed;
  /// Registers the handlers; by default those of all features.
  std::function<void(Server&)> features = [](Server& server) { registerFeatures(server); };
};

}  // namespace qel
