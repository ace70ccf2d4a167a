#pragma once

#include <string>
#include <string_view>

namespace qel {

class World;

/// A text key that tells why a name isn't allowed; "" for a good name. The client checks a name before it sends it, and
/// the server checks it again. Only the server knows which names are taken.
std::string refusedName(World& world, std::string_view name);

}  // namespace qel
