#pragma once

#include <string>
#include <string_view>

#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// What growth has cost so far, as the player's data keeps it ("paid"): {"IR_Gold": 800}. Taking growth back returns
/// exactly this, even when prices have changed.
Value writePaid(const Amounts& paid);
Amounts readPaid(const Value& written);

/// The key of a HeroRebornType in a hero's "paid". Stars have one for each piece; `equipType` counts from 1.
std::string paidName(std::string_view type, int equipType);

}  // namespace qel
