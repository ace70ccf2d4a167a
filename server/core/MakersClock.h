#pragma once

#include <cstdint>
#include <functional>

namespace qel {

class PlayerData;
class Server;

/// Time for makers, who can't wait for tomorrow: server.get<MakersClock>(). No feature has any business here.
struct MakersClock {
  explicit MakersClock(Server&) {}
  /// The game runs so many milliseconds ahead of the real clock from now on, also after the next start.
  std::function<void(std::int64_t millis)> setOffset;
  /// All that a new day brings a player comes once more.
  std::function<void(PlayerData&)> beginDay;
};

}  // namespace qel
