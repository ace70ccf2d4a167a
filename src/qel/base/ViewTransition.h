#pragma once

#include <functional>
#include <memory>

namespace qel {

class Node;
class Stage;

/// How a view comes or goes. It calls `finished` once, when the view stands or is gone.
class ViewTransition {
 public:
  virtual ~ViewTransition() = default;
  /// `other` is the view that is left or returned to, if there is one.
  virtual void run(Stage& stage, Node& view, Node* other, std::function<void()> finished) = 0;
  /// The view has loaded what it needs: a transition that hides it may open now.
  virtual void finishTransitionAnimation() {}
};

enum class ViewTransitionType {
  kNone,
  kPopupEnter,   // the card drops on its threads
  kPopupExit,    // and is pulled up again
  kAreaCurtain,  // curtains close over the old view and open on the new one
};

struct ViewTransitionFactory {
  /// Null for kNone.
  static std::unique_ptr<ViewTransition> create(ViewTransitionType type);
};

}  // namespace qel
