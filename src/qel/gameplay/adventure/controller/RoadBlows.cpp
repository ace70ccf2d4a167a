/*
 * Numbers hits ahead of the server: a report moves them from _fresh to _told, and both count as
 * ahead until answered() clears _told.
 */
#include "qel/gameplay/adventure/controller/RoadBlows.h"

#include <utility>

namespace qel {

int RoadBlows::strike(const Value& enemy) {
  // Read before the count goes up: with 10 strikes in `enemy`, 2 told and 1 fresh, this returns 13
  // and the next call 14.
  const int number = enemy["strikes"].asInt() + strikesAhead();
  ++_fresh.strikes;
  _sinceStrike = 0;
  return number;
}

int RoadBlows::help(const Value& enemy) {
  const int number = enemy["helps"].asInt() + helpsAhead();
  ++_fresh.helps;
  return number;
}

bool RoadBlows::shouldReport() const {
  constexpr int kManyStrikes = 20, kManyHelps = 5;
  // Seconds since the player's last hit.
  constexpr double kPause = 1.5;
  return _fresh.strikes >= kManyStrikes || _fresh.helps >= kManyHelps || (_fresh.strikes > 0 && _sinceStrike > kPause);
}

std::optional<RoadBlows::Count> RoadBlows::takeReport() {
  if (_waiting || !hasFresh()) return {};
  _waiting = true;
  _told = std::exchange(_fresh, {});
  return _told;
}

void RoadBlows::answered() {
  _waiting = false;
  _told = {};
}

}  // namespace qel
