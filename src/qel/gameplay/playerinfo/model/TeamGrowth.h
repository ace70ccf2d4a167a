#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace qel {

class World;

/// How far a team has come in one way to grow, a row of "CombatCompare": the sum over its heroes, or a number for what
/// all heroes share.
double teamGrowth(World& world, const std::vector<std::string>& heroes, std::string_view way);

}  // namespace qel
