#pragma once

#include <string>
#include <string_view>

namespace qel {

class World;

/// The text key that tells why nobody can be called that; "" for a good name. The client asks before it sends a name,
/// the server before it believes one; only the server knows which names are taken.
std::string refusedName(World& world, std::string_view name);

}  // namespace qel
