#pragma once

#include <functional>
#include <string>

namespace qel {

class Client;
class Node;

/// A short notice that appears over the screen and disappears by itself.
class Toast {
 public:
  virtual ~Toast() = default;
  /// Adds the toast's node to `layer` and returns it; null when there is nothing to show after all.
  virtual Node* setup(Client& client, Node& layer) = 0;
  /// Moves the node in and out again, and calls `finished` once.
  virtual void startAnimation(Node& node, std::function<void()> finished) = 0;
  /// The same toast was asked for again while it is shown, so it stays for longer.
  virtual void stay(Node& /*node*/, std::function<void()> /*finished*/) {}
  /// A popup or screen has come up, and the node moves to where it covers least of its text.
  virtual void makeRoom(Node& /*node*/) {}
  /// A toast isn't added while one of the same group is shown or waits; empty for no group.
  virtual std::string getGroupName() const { return {}; }
};

}  // namespace qel
