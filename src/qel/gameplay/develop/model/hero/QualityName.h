#pragma once

#include <string>

namespace qel {

class World;

/// What players call a hero's quality: "Blue +1" for 31. "" for a quality that no hero can have.
std::string qualityName(World& world, int quality);

}  // namespace qel
