#pragma once

#include <string_view>

namespace qel {

class World;

/// The client asks before it offers to pay for a name, the server before it believes one; only the server knows which
/// names are taken.
bool isClubName(World& world, std::string_view name);

}  // namespace qel
