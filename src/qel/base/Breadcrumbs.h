#pragma once

#include <optional>
#include <string>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/base/View.h"

namespace qel {

class QelAreaViewMediator;

/// Opens a screen as it stands now.
Route wayTo(const QelAreaViewMediator& screen);

/// The screens that lay below the one from which a fight began, each as it stood. A fight clears the stage, and whoever
/// leaves that screen afterwards still comes back to where he came from.
class Breadcrumbs : public Actor {
 public:
  using Actor::Actor;
  /// `screens` end with the fight, the lowest first.
  void leave(std::vector<Route> screens);
  /// What lay above the screen that stands now is behind the player.
  void arrive(const std::string& screen);
  bool empty() const { return _below.empty(); }
  /// Where the way back leads next; it is forgotten with that.
  std::optional<Route> takeNext();

 private:
  std::vector<Route> _below;
};

}  // namespace qel
