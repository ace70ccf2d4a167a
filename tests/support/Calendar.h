#pragma once

#include <vector>

#include "common/Clock.h"

namespace qel {

/// When every test begins, in milliseconds since 1970: a Monday, 20:00 where the server stands.
inline const std::int64_t kFirstDay = ManualClock().wallMillis();

/// Somebody sets the device's calendar; the time that has passed stays what it was.
inline void turnCalendar(ManualClock& clock, double seconds) {
  ManualClock turned(clock.wallMillis() + static_cast<std::int64_t>((seconds - clock.seconds()) * 1000));
  turned.advance(clock.seconds());
  clock = turned;
}

/// Three times so many days ahead, and back again; what `visit` counts each time.
template <class Visit>
auto turnToAndFro(ManualClock& clock, double days, Visit visit) {
  std::vector<decltype(visit())> counts;
  for (int turn = 0; turn < 6; ++turn) {
    turnCalendar(clock, (turn % 2 ? -days : days) * 86400);
    counts.push_back(visit());
  }
  return counts;
}

}  // namespace qel
