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

/// Sent before a new level is applied, so all models still have the old state.
inline constexpr Event<> EVT_PLAYER_LEVEL_CHANGES{"EVT_PLAYER_LEVEL_CHANGES"};

/// Hands each part of the player's data to the model that keeps it. Every feature takes its part here, in the
/// constructor of its model, and so has it on client and server alike:
///
///   ArenaRecord::ArenaRecord(World& world) {
///     auto& player = world.get<PlayerSync>();
///     _connections.push_back(player.onChange("arena", [this](const Value& arena) { sync(arena); }));
///     _connections.push_back(player.onDelete("arena", [this](const Value& arena) { syncDel(arena); }));
///   }
///
/// Parts are handed out in the order that PlayerSync.cpp lists, whatever their order in a tree. A tree may hold all
/// data or only changes; a part that is null or false counts as absent. The tree of a deletion names what is removed.
///
/// A model that starts listening late gets at once what is known by then, so models may be made in any order. The
/// exception: a model that asks another one about a part to which both listen makes that one first, because listeners
/// are called in the order in which they came. Models that depend on the level alone listen to EVT_PLAYER_LEVELUP.
class PlayerSync {
 public:
  /// Called with a part of the player's data that has changed.
  using Taker = std::function<void(const Value& part)>;

  explicit PlayerSync(World& world);

  [[nodiscard]] Connection onChange(std::string_view path, Taker taker);
  /// `taker` gets what the deletion names below the part.
  [[nodiscard]] Connection onDelete(std::string_view path, Taker taker);

  /// `tree` holds "player"; without it nothing happens.
  void apply(const Value& tree);
  void remove(const Value& tree);

  /// All data known so far: the last login with all changes since.
  const Value& tree() const { return _tree; }
  const Value& part(std::string_view path) const;

 private:
  struct Part {
    std::string path;
    Signal<const Value&> changed, deleted;
  };
  // Makes the part when there is none.
  Part& find(std::string_view path);
  void handOut(const Value& player, std::size_t from, std::size_t to);

  World& _world;
  // The parts by their place in kOrder (PlayerSync.cpp); parts that kOrder doesn't name come last.
  std::map<std::size_t, Part> _parts;
  Value _tree = Value::map();
};

}  // namespace qel
