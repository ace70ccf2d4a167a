#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace qel {

class World;

/// Something that would make a team stronger now, and by how much, if the player bought all of it that can be paid for.
struct GrowthWay {
  enum class Kind { Team, Level, Quality, Skill, Equip, Star, Draw };
  Kind kind = Kind::Team;
  // Power that the team would gain.
  double gain = 0;
  // The hero who would gain most; "" for ways that are not about a single hero.
  std::string heroId;
};

/// All ways to make a team stronger now, the biggest gain first. Ways that are closed or bring next to nothing are left
/// out, because no hint is better than a useless one.
///
/// Everything is bought on a copy of the player's data, by the same rules as in the heroes' screens. So a hint never
/// promises what those screens then refuse.
std::vector<GrowthWay> growthWays(World& world, std::string_view teamType, std::string_view environment);

/// The player's level from which a hero of the team can have the next quality; 0 if one of them can have it now. The
/// next qualities of equipment open at the same level, or soon after.
int nextLevelToGrow(World& world, std::string_view teamType);

}  // namespace qel
