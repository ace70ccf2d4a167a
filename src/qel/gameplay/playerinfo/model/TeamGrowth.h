#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace qel {

class World;

/// How far a company has come in one way to grow, a row of "CombatCompare": the sum over its heroes, or what counts for
/// all of them together.
double teamGrowth(World& world, const std::vector<std::string>& heroes, std::string_view way);

}  // namespace qel
