#pragma once

#include <cstdint>

namespace qel {

class Server;

/// The level of the world: how far the ten who lead have come, on average. Whoever is behind it learns faster.
class WorldLevel {
 public:
  explicit WorldLevel(Server& server) : _server(server) {}

  /// Measured once a day.
  int today();

 private:
  int measure() const;

  Server& _server;
  // Server seconds
  std::int64_t _measured = 0;
  int _level = 0;
};

}  // namespace qel
