/*
 * Keeps listeners as weak slots sorted by priority, while the returned Connection holds the owning
 * pointer, so dropping it ends the listener.
 */
#include "common/Owner.h"

#include <algorithm>

namespace qel {

bool Listeners::hasListeners() const {
  return _slots && !std::ranges::all_of(*_slots, &std::weak_ptr<void>::expired, &Slot::connected);
}

Connection Listeners::add(std::shared_ptr<void> listener, int priority, bool once) {
  if (!_slots) _slots = std::make_shared<std::vector<Slot>>();
  // A second user of the list is a call in progress, which goes on with the old one.
  if (_slots.use_count() > 1) _slots = std::make_shared<std::vector<Slot>>(*_slots);
  // Removes listeners that have disconnected, because otherwise the list would only grow.
  if (_slots->size() == _slots->capacity())
    std::erase_if(*_slots, [](const Slot& slot) { return slot.connected.expired(); });
  // upper_bound() places it behind those of equal priority.
  _slots->insert(std::ranges::upper_bound(*_slots, priority, {}, &Slot::priority),
                 Slot{priority, once, listener.get(), listener});
  return Connection(std::move(listener));
}

Owner::~Owner() = default;

void Owner::keep(Connection connection) {
  if (!silenced()) _connections.push_back(std::move(connection));
}

void Owner::silence() {
  // Goes first, so that callbacks bound to this object stay quiet while the connections end.
  _alive.reset();
  _connections.clear();
}

}  // namespace qel
