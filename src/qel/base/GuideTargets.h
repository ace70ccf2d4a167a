#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"

namespace qel {

class Node;

/// The places on the screen that tutorials and tours can point at and press, by names such as "home.stage_btn", and the
/// signals by which screens say how far the player got. A place is forgotten when its node goes. Then an earlier one
/// with the same name counts again, such as the one at home when a list of entrances has closed.
class GuideTargets {
 public:
  /// Gives a node a name. `press` does what a tap on the node does; without it, tutorials tap the node.
  void setClickEnv(std::string_view key, Node& node, std::function<void()> press);
  /// Null when there is no such place on the screen now.
  Node* find(std::string_view key) const;
  /// Does what a tap on the place does. False when there is no such place on the screen now.
  bool press(std::string_view key) const;

  /// Sends a signal to all listeners of onSignal().
  void notifyWaiting(std::string_view signal);
  [[nodiscard]] Connection onSignal(std::function<void(const std::string& signal)> listener);

 private:
  struct Target {
    Node* node;
    std::weak_ptr<void> alive;
    std::function<void()> press;
  };
  /// The newest place of this name whose node is still there; null for none.
  const Target* newest(std::string_view key) const;

  std::map<std::string, std::vector<Target>, std::less<>> _targets;
  Signal<const std::string&> _signals;
};

}  // namespace qel
