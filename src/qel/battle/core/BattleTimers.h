#pragma once

#include <cstdint>
#include <functional>
#include <vector>

namespace qel {

/// Calls functions at moments of battle time: earlier ones first, equal ones in the order in which they were added.
class BattleTimers {
 public:
  // The id of a timer; 0 is none.
  using Id = std::uint64_t;

  // Calls back at that battle time, or with after() so many milliseconds from now.
  Id at(double time, std::function<void()> callback);
  Id after(double duration, std::function<void()> callback) { return at(_now + duration, std::move(callback)); }
  /// Cancels the timer if it still waits, and sets `timer` to 0.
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

  // Frees a slot, and returns the callback that it held.
  std::function<void()> take(std::uint32_t place);

  double _now = 0;
  std::uint64_t _sequence = 0;
  // Sorted, with the next timer last: most new timers are due soon, so they are inserted near the end.
  std::vector<Entry> _entries;
  std::vector<Slot> _slots;
  // Indexes of free slots.
  std::vector<std::uint32_t> _free;
};

}  // namespace qel
