#pragma once

#include <cstdint>
#include <string>

#include "common/Event.h"
#include "qel/base/View.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// What a thing is, how many the player has, and where to get more.
inline constexpr Popup<Reward> kItemTipsView{"ItemTipsView"};
/// The popup about an item has opened.
inline constexpr Event<Reward> EVT_SHOW_ITEMTIP{"EVT_SHOW_ITEMTIP"};

/// Where more of an item comes from, with how many are needed.
struct Source {
  std::string id;
  std::int64_t needNum = 0;
  bool hasWipeTip = false;
  bool frombag = false;
  FIELDS(id, needNum, hasWipeTip, frombag)
};
inline constexpr Popup<Source> kSourceView{"SourceView"};

}  // namespace qel
