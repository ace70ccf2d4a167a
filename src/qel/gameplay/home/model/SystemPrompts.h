#pragma once

#include <string>
#include <vector>

namespace qel {

class World;

/// What is on at this hour: a mode that plays, or takes names, for a part of each day.
struct SystemPrompt {
  std::string id, text, link;
};

/// Those that the player can join now, the most important first: rows of the table "SystemPrompt".
std::vector<SystemPrompt> currentPrompts(World& world);

}  // namespace qel
