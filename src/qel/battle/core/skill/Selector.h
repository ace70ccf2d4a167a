#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace qel {

class Unit;

/// Says of a fighter whether it is meant: cast.enemyUnits(colOf(cast.target) && !isTank)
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

/// That fighter alone.
Selector oneself(const Unit& unit);
/// Its row runs from lane to lane, its column from the centre line to the back. Both hold the fighter itself.
Selector rowOf(const Unit& unit);
Selector colOf(const Unit& unit);
/// The fighter and those of its side who stand next to it, before, behind or beside.
Selector neighborsOf(const Unit& unit);
/// Of its side: in the same row towards lane 1, which is the far edge of the stage, or away from it; in the same column
/// towards the centre line or the back; never itself.
Selector above(const Unit& unit);
Selector below(const Unit& unit);
Selector frontOf(const Unit& unit);
Selector backOf(const Unit& unit);
Selector teammatesOf(int side);
/// Carries one of these marks: its hero, sect, role, gender or troupe.
Selector marked(std::vector<std::string_view> tags);
Selector underSect(std::string_view sect);
/// Carries a buff with that tag.
Selector hasBuff(std::string_view buffTag);

extern const Selector isAlive;
/// Of its own side; the second two are those that hold anybody.
extern const Selector frontRow, backRow, firstNonEmptyRow, lastNonEmptyRow;
extern const Selector isMale, isFemale;
extern const Selector isTank, isDps, isGank;

}  // namespace qel
