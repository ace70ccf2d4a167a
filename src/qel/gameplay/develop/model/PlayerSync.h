#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "common/Value.h"
#include "legs/World.h"

namespace qel {

/// The player's level is about to change: everything still stands as it was before.
inline constexpr Event<> EVT_PLAYER_LEVEL_CHANGES{"EVT_PLAYER_LEVEL_CHANGES"};

/// Hands each part of the player's data to whoever owns it. Every feature takes its part here, in the constructor of
/// its model, and so has it on client and server alike:
///
///   ArenaRecord::ArenaRecord(World& world) {
///     auto& player = world.get<PlayerSync>();
///     _connections.push_back(player.onChange("arena", [this](const Value& arena) { sync(arena); }));
///     _connections.push_back(player.onDelete("arena", [this](const Value& arena) { syncDel(arena); }));
///   }
///
/// However the parts stand in a tree, they are handed out in the order that PlayerSync.cpp lists. A tree may be whole
/// or hold changes only; a part counts as present unless it is null or false. Deletions name what goes.
///
/// Whoever starts listening late gets at once what is known by then, so models may be made in any order. Only who asks
/// another model about a part that both listen to makes that one first: they hear in the order of listening. What
/// follows from a new level, rather than from a part, listens to EVT_PLAYER_LEVELUP.
class PlayerSync {
 public:
  using Taker = std::function<void(const Value& part)>;

  explicit PlayerSync(World& world);

  [[nodiscard]] Connection onChange(std::string_view path, Taker taker);
  /// What a deletion names below the part.
  [[nodiscard]] Connection onDelete(std::string_view path, Taker taker);

  /// `tree` holds "player"; without it nothing happens.
  void apply(const Value& tree);
  void remove(const Value& tree);

  /// Everything known so far, as the last login and all changes since left it.
  const Value& tree() const { return _tree; }
  const Value& part(std::string_view path) const;

 private:
  struct Part {
    std::string path;
    Signal<const Value&> changed, deleted;
  };
  // Made when there is none.
  Part& find(std::string_view path);
  void handOut(const Value& player, std::size_t from, std::size_t to);

  World& _world;
  // By place in the order; those that it doesn't name come last.
  std::map<std::size_t, Part> _parts;
  Value _tree = Value::map();
};

}  // namespace qel
