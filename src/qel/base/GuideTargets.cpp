#include "qel/base/GuideTargets.h"

#include "engine/Node.h"

namespace qel {

void GuideTargets::setClickEnv(std::string_view key, Node& node, std::function<void()> press) {
  // The node keeps `alive`, so the target's weak pointer to it tells when the node is gone.
  auto alive = std::make_shared<int>(0);
  _targets[std::string(key)] = {&node, alive, std::move(press)};
  node.keep(Connection(std::move(alive)));
}

Node* GuideTargets::find(std::string_view key) const {
  const auto found = _targets.find(key);
  if (found == _targets.end() || found->second.alive.expired()) return nullptr;
  return found->second.node->shown() ? found->second.node : nullptr;
}

bool GuideTargets::press(std::string_view key) const {
  Node* node = find(key);
  if (!node) return false;
  if (const auto press = _targets.find(key)->second.press) {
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
