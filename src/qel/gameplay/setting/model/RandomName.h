#pragma once

#include <string>

namespace qel {

class World;

/// A name for somebody who has no idea: two or three parts of the name tables, never longer than names may be. `plain`
/// ones are two whole words.
std::string randomName(World& world, bool plain = false);

}  // namespace qel
