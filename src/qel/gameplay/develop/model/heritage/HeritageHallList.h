#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "legs/World.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallModel.h"

namespace qel {

/// All mask halls there are.
class HeritageHallList {
 public:
  explicit HeritageHallList(World& world);

  HeritageHallModel* getHallById(std::string_view hallId) const;
  const std::vector<std::unique_ptr<HeritageHallModel>>& getHalls() const { return _halls; }
  /// The sum of the heritage values of all masks that hang in the halls.
  double getTotalValue() const;
  /// How much of an item the masks take that the player hasn't bought yet, in all halls that can be opened.
  std::int64_t getOpenCost(std::string_view itemId) const;
  /// How many masks hang in all halls.
  int getPlacedCount() const;

 private:
  std::vector<std::unique_ptr<HeritageHallModel>> _halls;
  std::vector<Connection> _connections;
};

}  // namespace qel
