#pragma once

#include <string>

namespace qel {

class World;

/// A random name from two or three parts of the name tables, never longer than names may be. `plain` names are two
/// whole words.
std::string randomName(World& world, bool plain = false);

}  // namespace qel
