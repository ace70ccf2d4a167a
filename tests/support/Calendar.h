#pragma once

#include <vector>

#include "common/Clock.h"

namespace qel {

/// The time at which every test begins, in milliseconds since 1970: a Monday, 20:00 in the server's time zone.
inline const std::int64_t kTestStart = ManualClock().wallMillis();

/// Moves the device's date by so many seconds, as a player can in its settings. The clock's seconds() stay as they are.
inline void shiftDate(ManualClock& clock, double seconds) {
  ManualClock moved(clock.wallMillis() + static_cast<std::int64_t>((seconds - clock.seconds()) * 1000));
  moved.advance(clock.seconds());
  clock = moved;
}

/// Sets the device's date ahead by so many days and back again, three times. Returns what `visit` answers after each of
/// the six changes.
template <class Visit>
auto shiftDateBackAndForth(ManualClock& clock, double days, Visit visit) {
  std::vector<decltype(visit())> counts;
  for (int turn = 0; turn < 6; ++turn) {
    shiftDate(clock, (turn % 2 ? -days : days) * 86400);
    counts.push_back(visit());
  }
  return counts;
}

}  // namespace qel
