#pragma once

#include <string>
#include <string_view>

#include "qel/base/Actor.h"
#include "qel/gameplay/develop/model/hero/Reborn.h"

namespace qel {

/// Taking a hero's growth back, for the screens; the rules are in Reborn.
class RebornSystem : public Actor {
 public:
  using Actor::Actor;

  /// `type` is a HeroRebornType. `equipType`: the piece whose stars are taken back, from 1. EVT_HEROREBORN_RESET_DONE
  /// brings what the player got back.
  void requestReborn(const std::string& heroId, std::string_view type, int equipType = 1);
  /// The place of returned goods in lists, smaller first: currencies, then items.
  static int getItemSortIndex(std::string_view itemId);
};

}  // namespace qel
