#pragma once

#include <algorithm>
#include <functional>

#include "engine/Scheduler.h"

namespace qel {

/// Tells every second how many seconds are left, down to 0. It follows a clock and not its own ticks, so a device that
/// slept shows the right time at once.
class Countdown {
 public:
  using Tick = std::function<void(double secondsLeft)>;
  /// `left` answers what is left now: [&] { return offer.endTime - time.now(); }
  void start(Scheduler& scheduler, std::function<double()> left, Tick tick) {
    _ticking = scheduler.every(1, [this, left, tick](float) { show(left(), tick); });
    show(left(), tick);
  }
  void stop() { _ticking.disconnect(); }

 private:
  void show(double left, const Tick& tick) {
    // At the end the timer is moved here, so that it stops when this function returns.
    const Connection running = left > 0 ? Connection() : std::move(_ticking);
    tick(std::max(0.0, left));
  }
  Connection _ticking;
};

}  // namespace qel
