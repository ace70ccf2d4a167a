#include "common/Owner.h"

namespace qel {

bool Listeners::hasListeners() const {
  for (const auto& slot : _slots)
    if (!slot.expired()) return true;
  return false;
}

Connection Listeners::add(std::shared_ptr<void> listener) {
  // A signal that seldom fires would otherwise remember every listener it ever had.
  if (_running == 0 && _slots.size() == _slots.capacity()) forgetGone();
  _slots.push_back(listener);
  return Connection(std::move(listener));
}

void Listeners::forgetGone() {
  std::erase_if(_slots, [](const auto& slot) { return slot.expired(); });
}

Owner::~Owner() = default;

void Owner::keep(Connection connection) {
  if (!silenced()) _connections.push_back(std::move(connection));
}

void Owner::silence() {
  _alive.reset();
  _connections.clear();
}

}  // namespace qel
