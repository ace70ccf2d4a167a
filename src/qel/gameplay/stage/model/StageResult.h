#pragma once

#include "common/Value.h"

namespace qel {

/// The stars for a battle won with so many of one's own fallen. `conditions` are a point's StarCondition: "Pass" for
/// the win itself, "Death" for fewer than `value` fallen.
int earnedStars(const Value& conditions, int deaths);

}  // namespace qel
