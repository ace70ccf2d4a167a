#pragma once

#include <functional>
#include <string>

namespace qel {

class Client;
class Node;

/// A short notice that comes over the screen and goes by itself.
class Toast {
 public:
  virtual ~Toast() = default;
  /// Adds the node that shows it to `layer`; null when there is nothing to show after all.
  virtual Node* setup(Client& client, Node& layer) = 0;
  /// Moves the node in and out again, and calls `finished` once.
  virtual void startAnimation(Node& node, std::function<void()> finished) = 0;
  /// It is called for again while it hangs there: whoever asks wants to read it.
  virtual void stay(Node& /*node*/, std::function<void()> /*finished*/) {}
  /// Something else came up that wants to be read.
  virtual void makeRoom(Node& /*node*/) {}
  /// Notices of one group that say the same are shown once.
  virtual std::string getGroupName() const { return {}; }
};

}  // namespace qel
