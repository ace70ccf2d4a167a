#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace qel {

class World;

/// How far a company has come in one way to grow, a row of "CombatCompare": the sum over its heroes, or what counts for
/// all of them together. Nothing measures a row that belongs to no part of the game yet: -1.
double teamGrowth(World& world, const std::vector<std::string>& heroes, std::string_view way);

/// The ways that something measures, in the order of the table.
std::vector<std::string> growthWaysToCompare(World& world);

}  // namespace qel
