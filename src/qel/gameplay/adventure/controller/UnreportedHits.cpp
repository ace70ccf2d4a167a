/*
 * A report moves the hits from `_unsent` to `_sent`, and its answer clears them there, so a new
 * hit's number is the count in the enemy's data plus both groups.
 */
#include "qel/gameplay/adventure/controller/UnreportedHits.h"

#include <utility>

namespace qel {

int UnreportedHits::addPlayerHit(const Value& enemy) {
  // Read before the counter goes up: 7 strikes, 2 sent and 3 unsent hits give number 12.
  const int number = enemy["strikes"].asInt() + playerHitsAhead();
  ++_unsent.playerHits;
  _sincePlayerHit = 0;
  return number;
}

int UnreportedHits::addAutoHit(const Value& enemy) {
  const int number = enemy["helps"].asInt() + autoHitsAhead();
  ++_unsent.autoHits;
  return number;
}

bool UnreportedHits::shouldReport() const {
  constexpr int kManyPlayerHits = 20, kManyAutoHits = 5;
  // Seconds since the player's last hit.
  constexpr double kPause = 1.5;
  return _unsent.playerHits >= kManyPlayerHits || _unsent.autoHits >= kManyAutoHits ||
         (_unsent.playerHits > 0 && _sincePlayerHit > kPause);
}

std::optional<UnreportedHits::Count> UnreportedHits::takeReport() {
  if (_waiting || !hasUnsent()) return {};
  _waiting = true;
  _sent = std::exchange(_unsent, {});
  return _sent;
}

void UnreportedHits::answered() {
  _waiting = false;
  _sent = {};
}

}  // namespace qel
