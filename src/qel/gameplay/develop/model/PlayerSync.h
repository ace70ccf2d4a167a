#pragma once

#include <functional>
#include <memory>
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
/// A part is a path below "player": "bag", "develop.heroes", "mythData.dpSkills". However the parts stand in a tree,
/// they are handed out in the one order of PlayerSync.cpp, since some rules read what an earlier part brought. A tree
/// may be whole or hold changes only; a part counts as present unless it is null or false. Deletions come at the same
/// places as the data, before any change, and name what goes.
///
/// Whoever starts listening late gets at once what is known by then, so models may be made in any order. What follows
/// from a new level, rather than from a part, listens to EVT_PLAYER_LEVELUP.
class PlayerSync {
 public:
  using Taker = std::function<void(const Value& part)>;

  explicit PlayerSync(World& world);

  /// A part without a place in that order comes after all that have one.
  [[nodiscard]] Connection onChange(std::string_view part, Taker taker);
  /// What a deletion names below the part.
  [[nodiscard]] Connection onDelete(std::string_view part, Taker taker);

  /// `tree` holds "player"; without it nothing happens.
  void apply(const Value& tree);
  void remove(const Value& tree);

  /// Everything known so far, as the last login and all changes since left it.
  const Value& tree() const { return _tree; }
  const Value& part(std::string_view path) const;

 private:
  struct Part {
    std::string path;
    Signal<const Value&> changed;
    Signal<const Value&> deleted;
  };
  Part& find(std::string_view path);  // made when there is none

  World& _world;
  std::vector<std::unique_ptr<Part>> _parts;
  Value _tree = Value::map();
};

}  // namespace qel
