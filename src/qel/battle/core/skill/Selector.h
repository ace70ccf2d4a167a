#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace qel {

class Unit;

/// Says of a fighter whether it is meant: cast.enemies(columnOf(target) && !isTank)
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
Selector only(const Unit& unit);
/// Its row runs from lane to lane, its column from the centre line to the back. Both hold the fighter itself.
Selector rowOf(const Unit& unit);
Selector columnOf(const Unit& unit);
/// Those who stand next to it, before, behind or beside; never itself.
Selector besides(const Unit& unit);
/// Carries one of these marks: its hero, sect, role, gender or troupe.
Selector marked(std::vector<std::string_view> tags);
Selector ofSect(std::string_view sect);
/// Carries a buff with that tag.
Selector carrying(std::string_view buffTag);

extern const Selector inFrontRow;
extern const Selector isMale, isFemale;
extern const Selector isTank, isDps, isGank;

}  // namespace qel
