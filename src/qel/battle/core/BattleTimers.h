#pragma once

#include <cstdint>
#include <functional>
#include <vector>

namespace qel {

/// Calls back at moments of battle time: earlier ones first, equal ones in the order in which they were asked for.
class BattleTimers {
 public:
  // 0 is none
  using Id = std::uint64_t;

  Id at(double time, std::function<void()> callback);
  Id after(double duration, std::function<void()> callback) { return at(_now + duration, std::move(callback)); }
  void cancel(Id& timer);
  bool waits(Id timer) const;

  double now() const { return _now; }
  /// When the next one is due; infinity when none waits.
  double next();
  /// Fires all that is due up to then; a callback sees its own moment as now. False when nothing was.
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
    // 0 when free
    std::uint64_t sequence = 0;
    std::function<void()> callback;
  };

  std::function<void()> take(std::uint32_t place);

  double _now = 0;
  std::uint64_t _sequence = 0;
  // The next one last. A few dozen wait, and most new ones are due before them.
  std::vector<Entry> _entries;
  std::vector<Slot> _slots;
  std::vector<std::uint32_t> _free;
};

}  // namespace qel
