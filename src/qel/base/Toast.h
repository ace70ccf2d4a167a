#pragma once

#include <functional>
#include <string>

namespace qel {

class Client;
class Node;

/// A short notice that comes over the screen and goes by itself. It is a node; play() says how it moves.
class Toast {
 public:
  virtual ~Toast() = default;
  /// Makes the notice inside `layer`; null when there is nothing to show after all.
  virtual Node* setup(Client& client, Node& layer) = 0;
  /// Runs the notice and calls `finished` once.
  virtual void startAnimation(Node& node, std::function<void()> finished) = 0;
  /// Notices of one group that say the same are shown once.
  virtual std::string getGroupName() const { return {}; }
};

}  // namespace qel
