#pragma once

#include <string>

#include "qel/base/View.h"

namespace qel {

class BaseStage;
class World;

/// What the player can do while the main campaign's next fight needs a higher level or a stronger team.
struct Suggestion {
  // A text key
  std::string name;
  Route way;
};
/// Suggests a sweep first, because it brings experience and items: in the campaign `here`, else in the main one. With
/// nothing to sweep or no stamina, it suggests a practice fight, a special stage, the elite campaign, or quests.
Suggestion suggestMeanwhile(World& world, const BaseStage& here);

}  // namespace qel
