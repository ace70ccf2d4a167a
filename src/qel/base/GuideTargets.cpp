/*
 * Keeps a list of nodes for each key, in the order they were registered, and resolves a key to the
 * last one still alive. Pressing builds on finding, so a place that is hidden can't be pressed.
 * Signals are separate from the places and go straight to the listeners.
 */
#include "qel/base/GuideTargets.h"

#include <ranges>

#include "engine/Node.h"

namespace qel {

void GuideTargets::setClickEnv(std::string_view key, Node& node, std::function<void()> press) {
  std::vector<Target>& places = _targets[std::string(key)];
  // A node registered again moves to the end: after A, B, A the list is B, A, and A is found.
  std::erase_if(places, [&node](const Target& place) { return place.alive.expired() || place.node == &node; });
  // The node keeps `alive`, so the target's weak pointer to it tells when the node is gone.
  auto alive = std::make_shared<int>(0);
  places.push_back({&node, alive, std::move(press)});
  node.keep(Connection(std::move(alive)));
}

const GuideTargets::Target* GuideTargets::newest(std::string_view key) const {
  const auto found = _targets.find(key);
  if (found == _targets.end()) return nullptr;
  for (const Target& place : std::views::reverse(found->second))
    if (!place.alive.expired()) return &place;
  return nullptr;
}

// Only the newest living place counts: while it is hidden the result is null, even if an older one
// is visible.
Node* GuideTargets::find(std::string_view key) const {
  const Target* place = newest(key);
  return place && place->node->shown() ? place->node : nullptr;
}

bool GuideTargets::press(std::string_view key) const {
  Node* node = find(key);
  if (!node) return false;
  // A copy, because the call may register places under this key and so move or erase the stored
  // function.
  if (const auto press = newest(key)->press) {
    press();
  } else {
    node->tap();
  }
  return true;
}

void GuideTargets::notifyWaiting(std::string_view signal) { _signals(std::string(signal)); }

Connection GuideTargets::onSignal(std::function<void(const std::string& signal)> listener) {
  return _signals.connect(std::move(listener));
}

}  // namespace qel
