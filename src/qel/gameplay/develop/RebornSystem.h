#pragma once

#include <string>
#include <string_view>

#include "qel/base/Actor.h"
#include "qel/gameplay/develop/model/hero/Reborn.h"

namespace qel {

/// Fresh sheets for the screens; the rules are Reborn's.
class RebornSystem : public Actor {
 public:
  using Actor::Actor;

  /// `type` is a HeroRebornType; `equipType` the piece for stars, from 1. EVT_HEROREBORN_RESET_DONE tells what came
  /// back.
  void requestReborn(const std::string& heroId, std::string_view type, int equipType = 1);
  /// Smaller comes first in the list of what came back: currencies, then goods.
  static int getItemSortIndex(std::string_view itemId);
};

}  // namespace qel
