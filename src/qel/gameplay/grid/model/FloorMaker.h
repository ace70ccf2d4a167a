#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "common/Random.h"
#include "config/RowOf.h"
#include "qel/gameplay/grid/model/GridFloor.h"

namespace qel {

/// Lays out a new floor from a drawing of the table "GridRecipe": `Rows` from the far end to the near one, a letter a
/// patch. S is where one begins, # a hole, a dot bare; digits are places among which the letters of `Lots` are dealt;
/// for every other letter the kit names what lies there.
///
/// A drawing is turned and mirrored by lot, but one always begins in the lower half. Every floor has its way out.
class FloorMaker {
 public:
  /// {id: a row of "MythMapElement", ...}, for a letter of the drawing. Null leaves the patch bare.
  using Kit = std::function<Value(char letter)>;

  FloorMaker(GridTables tables, Kit kit, GeneralRandom& random)
      : _tables(std::move(tables)), _kit(std::move(kit)), _random(random) {}

  /// A drawing of one of these kinds, none of those in `used` as long as there is another.
  std::string chooseRecipe(const Value& kinds, const Value& used) const;
  /// As it stands in the drawing when `turned` is false. A drawing that can't be solved gives way to another of its
  /// kind.
  GridFloor make(std::string_view recipe, bool turned = true) const;

 private:
  GridFloor deal(RowOf<"GridRecipe"> recipe, bool turned) const;

  GridTables _tables;
  Kit _kit;
  GeneralRandom& _random;
};

/// One of the ids that the first of these kits with the letter names for it: {"r": ["ME_Moth_4", ...]}. "" for none.
std::string dealFromKits(const std::vector<const Value*>& kits, char letter, GeneralRandom& random);

}  // namespace qel
