/*
 * Keeps one getter for each arena type, so that callers need only AnyArena. Adding a type again
 * replaces its getter, and of() works only for types added before.
 */
#pragma once

#include <functional>
#include <map>

#include "qel/gameplay/arena/controller/AnyArena.h"

namespace qel {

/// All arenas by their type.
class Arenas : public Actor {
 public:
  using Actor::Actor;
  void add(ArenaSystemType type, std::function<AnyArena&()> arena) { _arenas[type] = std::move(arena); }
  AnyArena& of(ArenaSystemType type) const;

 private:
  std::map<ArenaSystemType, std::function<AnyArena&()>> _arenas;
};
inline AnyArena& arenaOf(Client& client, ArenaSystemType type) { return client.get<Arenas>().of(type); }

}  // namespace qel
