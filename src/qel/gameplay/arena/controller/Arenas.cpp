/*
 * Finds an arena's getter by its type and calls it, and throws when nobody has added that type.
 */
#include "qel/gameplay/arena/controller/Arenas.h"

#include <stdexcept>
#include <string>

namespace qel {

AnyArena& Arenas::of(ArenaSystemType type) const {
  const auto found = _arenas.find(type);
  if (found == _arenas.end())
    throw std::logic_error("no arena of the type " + std::to_string(static_cast<int>(type)) + ": add it to Arenas");
  return found->second();
}

}  // namespace qel
