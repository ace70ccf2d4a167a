#pragma once

#include "common/Clock.h"

namespace qel {

/// Somebody sets the device's calendar; the time that has passed stays what it was.
inline void turnCalendar(ManualClock& clock, double seconds) {
  ManualClock turned(clock.wallMillis() + static_cast<std::int64_t>((seconds - clock.seconds()) * 1000));
  turned.advance(clock.seconds());
  clock = turned;
}

}  // namespace qel
