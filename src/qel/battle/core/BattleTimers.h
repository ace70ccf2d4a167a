#pragma once

#include <cstdint>
#include <functional>
#include <vector>

namespace qel {

/// Calls back at moments of battle time: earlier ones first, equal ones in the order in which they were asked for.
class BattleTimers {
 public:
  // The id of a timer; 0 is none.
  using Id = std::uint64_t;

  Id at(double time, std::function<void()> callback);
  Id after(double duration, std::function<void()> callback) { return at(_now + duration, std::move(callback)); }
  void cancel(Id& timer);
  bool waits(Id timer) const;

  double now() const { return _now; }
  /// The time of the next timer; infinity when none waits.
  double next();
  /// Fires all timers that are due up to `until`; a callback sees its own time as now(). False when none was due.
  bool run(double until);

 private:
  struct Entry {
    double time;
    std::uint64_t sequence;
    std::uint32_t slot;
    bool operator<(const Entry& other) const {
      return time != other.time ? time > other.time : sequence > other.sequence;
    }
  };
  struct Slot {
    // 0 when the slot is free.
    std::uint64_t sequence = 0;
    std::function<void()> callback;
  };

  std::function<void()> take(std::uint32_t place);

  double _now = 0;
  std::uint64_t _sequence = 0;
  // Sorted, the next timer last, because most new timers are due before the few dozen that wait.
  std::vector<Entry> _entries;
  std::vector<Slot> _slots;
  std::vector<std::uint32_t> _free;
};

}  // namespace qel
