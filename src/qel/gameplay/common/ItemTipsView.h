#pragma once

#include <cstdint>
#include <string>

#include "common/Event.h"
#include "qel/base/View.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// The popup about an item or another reward: what it is, how many the player has, and where to get more.
inline constexpr Popup<Reward> kItemTipsView{"ItemTipsView"};
/// The popup about an item has opened.
inline constexpr Event<Reward> EVT_SHOW_ITEMTIP{"EVT_SHOW_ITEMTIP"};

/// Opens a popup that lists where the player gets more of an item.
struct Source {
  std::string id;
  // How many the player needs; 0 for any number.
  std::int64_t needNum = 0;
  // The popup doesn't use these two fields.
  bool hasWipeTip = false;
  bool frombag = false;
  FIELDS(id, needNum, hasWipeTip, frombag)
};
inline constexpr Popup<Source> kSourceView{"SourceView"};

}  // namespace qel
