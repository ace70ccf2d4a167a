#pragma once

#include <cstdint>

namespace qel {

/// The one source of time. Everything that waits asks it, and tests move it by hand.
class Clock {
 public:
  virtual ~Clock() = default;
  /// Seconds since some moment in the past; never goes back.
  virtual double seconds() const = 0;
  /// Milliseconds since 1970 in UTC, as the device sees it.
  virtual std::int64_t wallMillis() const = 0;
  /// Processor time that the calling thread has used. Waiting, for example for a slow disk, doesn't count.
  virtual double workedMillis() const = 0;
};

class SystemClock : public Clock {
 public:
  double seconds() const override;
  std::int64_t wallMillis() const override;
  double workedMillis() const override;
};

/// A clock for tests: it moves only when advance() or work() is called.
class ManualClock : public Clock {
 public:
  /// The default start is a Monday noon in UTC.
  explicit ManualClock(std::int64_t wallMillis = 1'785'153'600'000) : _startMillis(wallMillis) {}
  void advance(double seconds) { _seconds += seconds; }
  void work(double millis) { _worked += millis; }
  double seconds() const override { return _seconds; }
  std::int64_t wallMillis() const override { return _startMillis + static_cast<std::int64_t>(_seconds * 1000 + 0.5); }
  double workedMillis() const override { return _worked; }

 private:
  std::int64_t _startMillis;
  double _seconds = 0, _worked = 0;
};

}  // namespace qel
