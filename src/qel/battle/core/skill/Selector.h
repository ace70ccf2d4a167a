#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace qel {

class Unit;

/// A condition that selects fighters: cast.enemyUnits(colOf(cast.target) && !isTank) are all enemies in the target's
/// column who are no tanks.
class Selector {
 public:
  using Test = std::function<bool(const Unit&)>;
  template <class F>
  requires(!std::is_same_v<F, Selector>) Selector(F test) : _test(std::move(test)) {}

  bool operator()(const Unit& unit) const { return _test(unit); }

  friend Selector operator&&(Selector a, Selector b) {
    return [a = std::move(a), b = std::move(b)](const Unit& unit) { return a(unit) && b(unit); };
  }
  friend Selector operator||(Selector a, Selector b) {
    return [a = std::move(a), b = std::move(b)](const Unit& unit) { return a(unit) || b(unit); };
  }
  friend Selector operator!(Selector a) {
    return [a = std::move(a)](const Unit& unit) { return !a(unit); };
  }

 private:
  Test _test;
};

/// Selects only that fighter.
Selector oneself(const Unit& unit);
/// The fighter's row (its rank in all lanes) or column (its lane in all ranks), with the fighter itself.
Selector rowOf(const Unit& unit);
Selector colOf(const Unit& unit);
/// The fighter and those of its side who stand next to it, before, behind or beside.
Selector neighborsOf(const Unit& unit);
/// Teammates in one direction, without the fighter itself. In the same row `above` is towards lane 1, the far edge of
/// the field, and `below` away from it. In the same column `frontOf` is towards the centre line and `backOf` towards
/// the back.
Selector above(const Unit& unit);
Selector below(const Unit& unit);
Selector frontOf(const Unit& unit);
Selector backOf(const Unit& unit);
Selector teammatesOf(int side);
/// Selects fighters with at least one of these tags, which name a hero, sect, role, gender or group.
Selector marked(std::vector<std::string_view> tags);
Selector underSect(std::string_view sect);
/// Selects fighters who have a buff with that tag.
Selector hasBuff(std::string_view buffTag);

extern const Selector isAlive;
/// Fighters in certain rows of their own side: the row at the centre line, the last row of the field, and the first and
/// last row in which anybody is alive.
extern const Selector frontRow, backRow, firstNonEmptyRow, lastNonEmptyRow;
extern const Selector isMale, isFemale;
extern const Selector isTank, isDps, isGank;

}  // namespace qel
