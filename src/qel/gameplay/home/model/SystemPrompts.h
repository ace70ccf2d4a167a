#pragma once

#include <string>
#include <vector>

namespace qel {

class World;

/// Tells of a mode that is open now, and can be played or joined only for a part of each day.
struct SystemPrompt {
  std::string id, text, link;
};

/// The prompts that the player can follow now, the most important first: rows of the table "SystemPrompt".
std::vector<SystemPrompt> currentPrompts(World& world);

}  // namespace qel
