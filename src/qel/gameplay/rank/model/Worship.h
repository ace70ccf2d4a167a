#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// Bows before who leads a ranking: where one may bow, how often, and what one gets for it.
class Worship {
 public:
  explicit Worship(World& world) : _world(world) {}

  /// The keys of the four rankings, in the order of their red points.
  static const std::vector<std::string>& lists();
  static bool isWorshipped(std::string_view list);
  /// Under which a ranking's bows are counted in the player's data.
  static std::string counterOf(std::string_view list);
  /// The other way; a key that is no ranking gives "".
  static std::string listOf(std::string_view counter);

  int timesADay() const;
  Amounts reward() const;

 private:
  World& _world;
};

}  // namespace qel
