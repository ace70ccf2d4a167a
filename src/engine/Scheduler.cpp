#include "engine/Scheduler.h"

#include <algorithm>

namespace qel {

struct Scheduler::Entry {
  Callback callback;
  float interval = 0;
  float waited = 0;
  bool once = false;
  bool atOnce = false;
};

Scheduler::Scheduler() {
  static const SystemClock device;
  _clock = &device;
}

Connection Scheduler::every(float interval, Callback callback, bool triggerImmediately) {
  auto entry = std::make_shared<Entry>(Entry{std::move(callback), interval, 0, false, triggerImmediately});
  _entries.push_back(entry);
  return Connection(std::move(entry));
}

Connection Scheduler::after(float seconds, std::function<void()> callback) {
  auto entry = std::make_shared<Entry>(Entry{[call = std::move(callback)](float) { call(); }, seconds, 0, true});
  _entries.push_back(entry);
  return Connection(std::move(entry));
}

void Scheduler::step(float seconds) {
  if (_paused) return;
  // Callbacks that are registered meanwhile begin with the next frame.
  const std::size_t count = _entries.size();
  for (std::size_t i = 0; i < count; ++i) {
    const auto entry = _entries[i].lock();
    if (!entry) continue;
    entry->waited += seconds;
    // Frames rarely add up to the interval exactly; a tenth of a millisecond is not worth another frame.
    if (!std::exchange(entry->atOnce, false) && entry->waited + 1e-4f < entry->interval) continue;
    const float waited = entry->waited;
    entry->waited = 0;
    if (entry->once) _entries[i].reset();
    entry->callback(waited);
  }
  std::erase_if(_entries, [](const auto& entry) { return entry.expired(); });
}

}  // namespace qel
