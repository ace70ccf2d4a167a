#pragma once

#include <set>

#include "common/Value.h"

namespace qel {

/// Which stars, from 1, a battle brings that ended with so many of one's own fallen. `conditions` are a point's
/// StarCondition: "Pass" for the win itself, "Death" for fewer than `value` fallen.
std::set<int> starsMet(const Value& conditions, bool won, int deaths);
/// How many, for a battle that was won.
int earnedStars(const Value& conditions, int deaths);

}  // namespace qel
