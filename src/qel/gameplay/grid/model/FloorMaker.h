#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "common/Random.h"
#include "config/RowOf.h"
#include "qel/gameplay/grid/model/GridFloor.h"

namespace qel {

/// Creates a floor from a drawing of the table "GridRecipe". `Rows` go from the far end to the near one, with a letter
/// for each cell. S is the start, # a hole, a dot an empty cell. The letters of `Lots` are dealt among the cells with
/// the same digit. For every other letter the kit names the element of the cell.
///
/// Drawings are turned and mirrored at random, but the start always lies in the lower half. Every floor can be solved.
class FloorMaker {
 public:
  /// Returns the element for a letter of the drawing: {id: a row of "MythMapElement", ...}. Null leaves the cell empty.
  using Kit = std::function<Value(char letter)>;

  FloorMaker(GridTables tables, Kit kit, GeneralRandom& random)
      : _tables(std::move(tables)), _kit(std::move(kit)), _random(random) {}

  /// A random drawing of one of these kinds. One of `used` is only taken when there is no other.
  std::string chooseRecipe(const Value& kinds, const Value& used) const;
  /// Creates a floor, which looks like the drawing when `turned` is false. If the drawing can't be solved, another one
  /// of its kind is taken.
  GridFloor make(std::string_view recipe, bool turned = true) const;

 private:
  GridFloor makeUnchecked(RowOf<"GridRecipe"> recipe, bool turned) const;

  GridTables _tables;
  Kit _kit;
  GeneralRandom& _random;
};

/// A random element id for a letter, from the first kit that has the letter: {"r": ["ME_Moth_4", ...]}. "" for none.
std::string randomElementId(const std::vector<const Value*>& kits, char letter, GeneralRandom& random);

}  // namespace qel
