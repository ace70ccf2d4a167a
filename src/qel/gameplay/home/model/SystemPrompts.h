#pragma once

#include <string>
#include <vector>

namespace qel {

class World;

/// A short text on the home screen about a mode that is open now, but only for a part of the day. `link` leads there.
struct SystemPrompt {
  std::string id, text, link;
};

/// The prompts that the player can follow now, the most important first: rows of the table "SystemPrompt".
std::vector<SystemPrompt> currentPrompts(World& world);

}  // namespace qel
