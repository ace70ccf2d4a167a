#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string_view>

#include "qel/base/Actor.h"

namespace qel {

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

/// Plays toasts one after another, in the order in which they came.
class ToastManager : public Actor {
 public:
  using Actor::Actor;

  void showToast(std::unique_ptr<Toast> toast);
  /// A line of text, which stays so many seconds longer than it takes to read. The same line again, while it waits or
  /// shows, is not repeated.
  void showTip(std::string_view text, float seconds = kTipSeconds);
  /// Ends the one that plays; the next follows.
  void removeToast();
  bool playing() const { return _node != nullptr; }

  static constexpr float kTipSeconds = 0.8f;

 private:
  struct Waiting {
    std::unique_ptr<Toast> toast;
    Node* node;
  };
  void next();

  std::deque<Waiting> _queue;  // the first one plays
  Node* _node = nullptr;
};

}  // namespace qel
