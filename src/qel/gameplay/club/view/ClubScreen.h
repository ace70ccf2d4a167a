#pragma once

#include <utility>

#include "qel/base/Events.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/club/api.h"

namespace qel {

/// Base of screens that only members of a club can see. Closes the screen when the player is in no club any more.
class ClubScreen : public QelAreaViewMediator {
 public:
  explicit ClubScreen(const ViewContext& context) : QelAreaViewMediator(context) {
    mapEvent(EVT_PLAYER_SYNCHRONIZED, [this, inside = isInside()](const Value&) mutable {
      if (std::exchange(inside, isInside()) && !inside) dismiss();
    });
  }

 private:
  bool isInside() const { return get<ClubSystem>().getHasJoinClub(); }
};

}  // namespace qel
