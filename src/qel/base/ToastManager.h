#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string_view>

#include "qel/base/Actor.h"
#include "qel/base/Toast.h"

namespace qel {

class Node;

/// Shows toasts one after another, in the order in which they came. The next tap or the next screen takes away the
/// toast that is shown, except one that came together with that screen.
class ToastManager : public Actor {
 public:
  explicit ToastManager(Client& client);

  void showToast(std::unique_ptr<Toast> toast);
  /// Shows a line of text for `seconds` longer than it takes to read. If the same line already waits, it isn't added
  /// again; if it is shown already, it stays for longer.
  void showTip(std::string_view text, float seconds = kTipSeconds);
  /// A popup or screen has come up: the toast that is shown moves to where it covers least of its text.
  void makeRoom();
  /// Ends the toast that is shown, for when the next one can't wait.
  void removeToast();
  bool isPlaying() const { return _node != nullptr; }

  static constexpr float kTipSeconds = 1.4f;

 private:
  struct Waiting {
    std::unique_ptr<Toast> toast;
    Node* node;
  };
  void showNext();
  /// Fades the toast that is shown. Until it is gone, asking for the same one again brings it back.
  void fade();

  // The first toast is the one that is shown.
  std::deque<Waiting> _queue;
  Node* _node = nullptr;
  // When the toast that is shown began, or was last asked for again; in seconds of the client's clock.
  double _since = 0;
  // Makes room for a new screen in the next frame
  Connection _nextFrame;
};

}  // namespace qel
