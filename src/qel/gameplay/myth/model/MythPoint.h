#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// A point of a map: five floors that one run covers, or an endless number. A row of "MythPoint".
class MythPoint {
 public:
  MythPoint(World& world, std::string_view id);
  std::string getId() const { return _row["Id"].text(); }
  std::string getMapId() const { return _row["Map"].text(); }
  std::string getName() const;
  const Value& getRoom() const { return _row["Room"]; }
  int getFirstFloor() const { return _row["First"].asInt(1); }
  bool isEndless() const { return _row["Endless"].integer() != 0; }
  /// The combat value that the last floor recommends.
  double getCombat() const;
  const Value& getCondition() const { return _row["Condition"]; }
  const Value& getFirstReward() const { return _row["FirstReward"]; }

 private:
  World& _world;
  RowOf<"MythPoint"> _row;
};

}  // namespace qel
