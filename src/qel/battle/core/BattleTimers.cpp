/*
 * Keeps callbacks in order of battle time and fires them as time moves on. The sorted list holds
 * times only, while the callbacks lie in reusable slots. Cancelling frees the slot at once but
 * leaves the list entry behind; next() drops it when it reaches the end of the list, so run() asks
 * next() before it reads the last entry.
 */
#include "qel/battle/core/BattleTimers.h"

#include <algorithm>
#include <limits>
#include <stdexcept>
#include <utility>

namespace qel {

namespace {

// The lower bits of an id are the index of its slot, so that cancelling needs no search.
constexpr int kSlotBits = 20;
constexpr std::uint64_t kSlotMask = (1u << kSlotBits) - 1;

}  // namespace

// A time in the past is raised to now, so time never runs backwards within run().
BattleTimers::Id BattleTimers::at(double time, std::function<void()> callback) {
  std::uint32_t slot;
  if (_free.empty()) {
    slot = static_cast<std::uint32_t>(_slots.size());
    if (slot > kSlotMask) throw std::length_error("Too many battle timers");
    _slots.emplace_back();
  } else {
    slot = _free.back();
    _free.pop_back();
  }
  // The sequence starts at 1, so no id is 0, and an old id no longer matches once its slot is
  // reused.
  _slots[slot].sequence = ++_sequence;
  _slots[slot].callback = std::move(callback);
  const Entry entry{std::max(time, _now), _sequence, slot};
  const auto later =
      std::find_if(_entries.rbegin(), _entries.rend(), [&](const Entry& other) { return other < entry; });
  _entries.insert(later.base(), entry);
  return _sequence << kSlotBits | slot;
}

std::function<void()> BattleTimers::take(std::uint32_t place) {
  Slot& slot = _slots[place];
  slot.sequence = 0;
  _free.push_back(place);
  return std::exchange(slot.callback, nullptr);
}

bool BattleTimers::waits(Id timer) const {
  const std::uint64_t slot = timer & kSlotMask;
  return timer && slot < _slots.size() && _slots[slot].sequence == timer >> kSlotBits;
}

void BattleTimers::cancel(Id& timer) {
  if (waits(timer)) {
    take(static_cast<std::uint32_t>(timer & kSlotMask));
  }
  timer = 0;
}

double BattleTimers::next() {
  // Drops cancelled timers.
  while (!_entries.empty() && _slots[_entries.back().slot].sequence != _entries.back().sequence) _entries.pop_back();
  return _entries.empty() ? std::numeric_limits<double>::infinity() : _entries.back().time;
}

bool BattleTimers::run(double until) {
  bool fired = false;
  while (next() <= until) {
    const Entry entry = _entries.back();
    _entries.pop_back();
    // The slot is freed before the call, so the callback may add timers, and its own timer no
    // longer waits. New timers due by `until` still fire in this run.
    const std::function<void()> callback = take(entry.slot);
    _now = entry.time;
    callback();
    fired = true;
  }
  _now = until;
  return fired;
}

}  // namespace qel
