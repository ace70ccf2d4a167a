#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "common/Random.h"
#include "config/RowOf.h"
#include "qel/gameplay/grid/model/GridFloor.h"

namespace qel {

/// Creates a floor from a drawing, a row of the table "GridRecipe". Its column `Rows` has a letter for each cell, the
/// farthest row first. S is the start, # a hole, a dot an empty cell. Cells with a digit get the letters that `Lots`
/// has for this digit, in random order. For every other letter a Kit names the element of the cell.
///
/// Drawings are turned and mirrored at random, but the start always lies in the near half. Every floor has a way out.
class FloorMaker {
 public:
  /// Returns the element for a letter of the drawing: {id: a row of "MythMapElement", ...}. With null the cell stays
  /// empty.
  using Kit = std::function<Value(char letter)>;

  FloorMaker(GridTables tables, Kit kit, GeneralRandom& random)
      : _tables(std::move(tables)), _kit(std::move(kit)), _random(random) {}

  /// The id of a random drawing of one of these kinds. Drawings in `used` are only taken when there is no other.
  std::string chooseRecipe(const Value& kinds, const Value& used) const;
  /// Creates a floor, which looks like the drawing when `turned` is false. If the drawing can't be solved, another one
  /// of its kind is taken.
  GridFloor make(std::string_view recipe, bool turned = true) const;

 private:
  /// Creates a floor that may have no way out.
  GridFloor makeUnchecked(RowOf<"GridRecipe"> recipe, bool turned) const;

  GridTables _tables;
  Kit _kit;
  GeneralRandom& _random;
};

/// A random element id for a letter of a drawing, from the first of `kits` that has the letter; "" when none has it. A
/// kit lists the ids by letter: {"r": ["ME_Moth_4", ...]}.
std::string randomElementId(const std::vector<const Value*>& kits, char letter, GeneralRandom& random);

}  // namespace qel
