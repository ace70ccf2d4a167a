#pragma once

#include <optional>
#include <string>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/base/View.h"

namespace qel {

class QelAreaViewMediator;

/// The route that opens a screen again as it stands now.
Route routeTo(const QelAreaViewMediator& screen);

/// The screens that lay below the one from which a fight began, each as it stood. A fight removes them all, and with
/// these routes the way back still leads through them.
class Breadcrumbs : public Actor {
 public:
  using Actor::Actor;
  /// Adds the screens that a fight is about to remove, the lowest first.
  void addScreens(std::vector<Route> screens);
  /// The player is on `screen` now: forgets it and all that lay above it.
  void forgetFrom(const std::string& screen);
  bool empty() const { return _below.empty(); }
  /// The screen to which the way back leads next, which is forgotten with this call; nothing when there is none.
  std::optional<Route> takeNext();

 private:
  std::vector<Route> _below;
};

}  // namespace qel
