#pragma once

#include <functional>
#include <memory>

namespace qel {

class Node;

/// How a popup comes or goes. Full views change behind the Curtains.
class ViewTransition {
 public:
  virtual ~ViewTransition() = default;
  /// Calls `finished` once, when the view stands or is gone.
  virtual void run(Node& view, std::function<void()> finished) = 0;
};

enum class ViewTransitionType {
  kNone,
  // The popup drops in from above.
  kPopupEnter,
  // The popup is pulled up again.
  kPopupExit,
};

struct ViewTransitionFactory {
  /// Null for kNone.
  static std::unique_ptr<ViewTransition> create(ViewTransitionType type);
};

}  // namespace qel
