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
  // Strength of the team.
  double gain = 0;
  // Who would gain most; "" for what is no single hero's.
  std::string heroId;
};

/// The biggest gain first. Ways that are closed or bring next to nothing are left out: better no hint than a useless
/// one.
///
/// Everything is bought on a copy of the player's data, by the rules of growth themselves: so a hint never promises
/// what the hero's screen then refuses.
std::vector<GrowthWay> growthWays(World& world, std::string_view teamType, std::string_view environment);

/// The player's level that opens the next coat of paint to anybody of a team; 0 while one of them may have it already.
/// Finer cuts of their costumes open with it, or soon after.
int nextLevelToGrow(World& world, std::string_view teamType);

}  // namespace qel
