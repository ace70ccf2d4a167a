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

/// Hands each part of the player's data to whoever owns it.
///
/// A part is a path below "player": "bag", "develop.heroes", "mythData.dpSkills". However the parts stand in a tree,
/// they are handed out in the one order of PlayerSync.cpp, since some rules read what an earlier part brought. A tree
/// may be whole or hold changes only; a part counts as present unless it is null or false.
///
/// Whoever starts listening late gets at once what is known by then, so models may be made in any order.
class PlayerSync {
 public:
  using Taker = std::function<void(const Value& part)>;

  explicit PlayerSync(World& world);

  /// An unknown part throws: add it to the order first.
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
  Part& find(std::string_view path);

  World& _world;
  std::vector<std::unique_ptr<Part>> _parts;
  Value _tree = Value::map();
};

/// A member that may stand several maps deep: "develop.heroes"; lists count from 0. Null when it does not.
const Value& valueAt(const Value& from, std::string_view path);

/// Takes over every member of `change`; maps are merged, everything else is replaced.
void mergeInto(Value& known, const Value& change);

/// Takes away what `deletion` names: its maps lead there, anything else at their ends marks what goes.
void eraseFrom(Value& known, const Value& deletion);

}  // namespace qel
