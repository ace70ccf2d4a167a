#include "qel/battle/core/BattleTimers.h"

#include <limits>
#include <stdexcept>
#include <utility>

namespace qel {

namespace {

// An id carries the place of its slot, so that cancelling needs no search.
constexpr int kSlotBits = 20;
constexpr std::uint64_t kSlotMask = (1u << kSlotBits) - 1;

}  // namespace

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
  _slots[slot].sequence = ++_sequence;
  _slots[slot].callback = std::move(callback);
  _heap.push_back({std::max(time, _now), _sequence, slot});
  std::push_heap(_heap.begin(), _heap.end());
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

void BattleTimers::pop() {
  std::pop_heap(_heap.begin(), _heap.end());
  _heap.pop_back();
}

double BattleTimers::next() {
  // Cancelled ones
  while (!_heap.empty() && _slots[_heap.front().slot].sequence != _heap.front().sequence) pop();
  return _heap.empty() ? std::numeric_limits<double>::infinity() : _heap.front().time;
}

bool BattleTimers::run(double until) {
  bool fired = false;
  while (next() <= until) {
    const Entry entry = _heap.front();
    pop();
    const std::function<void()> callback = take(entry.slot);
    _now = entry.time;
    callback();
    fired = true;
  }
  _now = until;
  return fired;
}

}  // namespace qel
