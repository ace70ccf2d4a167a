#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "common/Owner.h"
#include "common/Value.h"
#include "legs/World.h"

namespace qel {

/// The player's level is about to change: everything still stands as it was before.
inline constexpr Event<> EVT_PLAYER_LEVEL_CHANGES{"EVT_PLAYER_LEVEL_CHANGES"};

/// A part of the player's data: a path below "player", and when it is handed out. Some rules read what an earlier part
/// brought: heroes come after the Shadows that they wear, teams after the heroes in them. Whoever owns a part says it
/// once; others who listen name the path alone.
struct PlayerPart {
  static constexpr int kLast = 10'000;

  std::string_view path;
  // A part that nobody waits for needs none.
  int place = kLast;
  // Deletions begin with those that have a number here; all others follow by their place.
  int goes = 0;
  constexpr PlayerPart(const char* name, int at = kLast, int goesAt = 0) : path(name), place(at), goes(goesAt) {}
  constexpr operator std::string_view() const { return path; }
};

/// Hands each part of the player's data to whoever owns it. Every feature takes its part here, in the constructor of
/// its model, and so has it on client and server alike:
///
///   constexpr PlayerPart kRecord{"arena"};
///
///   ArenaRecord::ArenaRecord(World& world) {
///     auto& player = world.get<PlayerSync>();
///     _connections.push_back(player.onChange(kRecord, [this](const Value& arena) { sync(arena); }));
///     _connections.push_back(player.onDelete(kRecord, [this](const Value& arena) { syncDel(arena); }));
///   }
///
/// However the parts stand in a tree, they are handed out in the order of their places. A tree may be whole or hold
/// changes only; a part counts as present unless it is null or false. Deletions name what goes.
///
/// Whoever starts listening late gets at once what is known by then, so models may be made in any order. What follows
/// from a new level, rather than from a part, listens to EVT_PLAYER_LEVELUP.
class PlayerSync {
 public:
  using Taker = std::function<void(const Value& part)>;

  explicit PlayerSync(World& world);

  [[nodiscard]] Connection onChange(const PlayerPart& part, Taker taker);
  /// What a deletion names below the part.
  [[nodiscard]] Connection onDelete(const PlayerPart& part, Taker taker);

  /// `tree` holds "player"; without it nothing happens.
  void apply(const Value& tree);
  void remove(const Value& tree);

  /// Everything known so far, as the last login and all changes since left it.
  const Value& tree() const { return _tree; }
  const Value& part(std::string_view path) const;

  /// The parts that somebody takes, in the order in which they are handed out.
  std::vector<std::string> order() const;

 private:
  struct Part {
    std::string path;
    int goes = 0;
    Signal<const Value&> changed;
    Signal<const Value&> deleted;
  };
  // The second number: who came first.
  using Place = std::pair<int, int>;
  // Made when there is none.
  Part& find(const PlayerPart& part);
  void handOut(const Value& player, int from, int to);

  World& _world;
  std::map<Place, Part> _parts;
  Value _tree = Value::map();
};

}  // namespace qel
