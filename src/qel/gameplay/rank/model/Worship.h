#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// Bows before the leader of a ranking: in which rankings there are any, how often a day, and for which reward.
class Worship {
 public:
  explicit Worship(World& world) : _world(world) {}

  /// The keys of the four rankings with bows, in the order of their red points.
  static const std::vector<std::string>& lists();
  static bool isWorshipped(std::string_view list);
  /// The key under which the player's data count the bows of a ranking.
  static std::string counterOf(std::string_view list);
  /// The ranking for a key from counterOf(); "" for any other key.
  static std::string listOf(std::string_view counter);

  int timesADay() const;
  Amounts reward() const;

 private:
  World& _world;
};

}  // namespace qel
