#pragma once

#include <cstdint>
#include <functional>

namespace qel {

class PlayerData;
class Server;

/// Lets debug commands change the time of the game: server.get<DebugClock>(). No other feature may use it.
struct DebugClock {
  explicit DebugClock(Server&) {}
  /// The game runs so many milliseconds ahead of the real clock from now on, also after the next start.
  std::function<void(std::int64_t millis)> setOffset;
  /// Brings a player once more all that a new day brings.
  std::function<void(PlayerData&)> beginDay;
};

}  // namespace qel
