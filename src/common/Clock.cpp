/*
 * Takes each kind of time from its own system source; only the wall clock can jump when the
 * device's time is set.
 */
#include "common/Clock.h"

#include <chrono>
#include <ctime>

namespace qel {

double SystemClock::seconds() const {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

std::int64_t SystemClock::wallMillis() const {
  return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch())
      .count();
}

double SystemClock::workedMillis() const {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  // 2 s and 500,000 ns give 2000.5.
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

}  // namespace qel
