#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string_view>

#include "qel/base/Actor.h"
#include "qel/base/Toast.h"

namespace qel {

class Node;

/// Plays toasts one after another, in the order in which they came. The next tap takes away the one that plays, and so
/// does the next screen, unless it came with it.
class ToastManager : public Actor {
 public:
  explicit ToastManager(Client& client);

  void showToast(std::unique_ptr<Toast> toast);
  /// A line of text, which stays so many seconds longer than it takes to read. The same line again, while it waits, is
  /// not repeated; while it shows, it stays for longer.
  void showTip(std::string_view text, float seconds = kTipSeconds);
  /// A window has come up: what hangs over its words moves on.
  void makeRoom();
  /// Ends the one that plays, for what can't wait; the next follows.
  void removeToast();
  bool playing() const { return _node != nullptr; }

  static constexpr float kTipSeconds = 1.4f;

 private:
  struct Waiting {
    std::unique_ptr<Toast> toast;
    Node* node;
  };
  void next();
  /// The one that plays goes, but can still be called back.
  void fade();

  // The first one plays.
  std::deque<Waiting> _queue;
  Node* _node = nullptr;
  // When the one that plays was last called for or began, in seconds.
  double _since = 0;
  Connection _layout;
};

}  // namespace qel
