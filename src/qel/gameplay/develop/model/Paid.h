#pragma once

#include <string>
#include <string_view>

#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// What growth has cost so far, as the player's data keeps it ("paid"): {"IR_Gold": 800}. It is what comes back,
/// whatever the same growth costs by then.
Value writePaid(const Amounts& paid);
Amounts readPaid(const Value& written);

/// Where a hero's "paid" has a HeroRebornType: each piece, from 1, has its stars for itself.
std::string paidName(std::string_view type, int equipType);

}  // namespace qel
