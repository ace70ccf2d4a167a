#pragma once

#include <string_view>

namespace qel {

class World;

/// Whether length and words of a club's name are allowed. The client asks before it offers to pay for a name, the
/// server before it accepts one. Only the server knows which names are taken.
bool isClubName(World& world, std::string_view name);

}  // namespace qel
