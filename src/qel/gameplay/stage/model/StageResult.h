#pragma once

#include <set>

#include "common/Value.h"

namespace qel {

/// The numbers of the stars, from 1, that a battle earns. `deaths` counts the player's defeated heroes. `conditions`
/// are a point's StarCondition: "Pass" for the win itself, "Death" for fewer than `value` defeated heroes.
std::set<int> starsMet(const Value& conditions, bool won, int deaths);
/// How many stars a won battle earns.
int earnedStars(const Value& conditions, int deaths);

}  // namespace qel
