#pragma once

#include <cstdint>

namespace qel {

class Server;

/// The world level: the average level of the ten players with the highest levels. Players below it get more experience,
/// see worldLevelRate().
class WorldLevel {
 public:
  explicit WorldLevel(Server& server) : _server(server) {}

  /// The world level, which is calculated once a day.
  int today();

 private:
  int measure() const;

  Server& _server;
  // When `_level` was calculated, in server seconds.
  std::int64_t _measured = 0;
  int _level = 0;
};

}  // namespace qel
