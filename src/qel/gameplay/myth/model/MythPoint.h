#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// A stretch of five floors: a row of "MythPoint".
class MythPoint {
 public:
  MythPoint(World& world, std::string_view id);
  std::string getId() const { return _row["Id"].text(); }
  std::string getMapId() const { return _row["Map"].text(); }
  std::string getName() const;
  const Value& getRoom() const { return _row["Room"]; }
  int getFirstFloor() const { return _row["First"].asInt(1); }
  bool isEndless() const { return _row["Endless"].integer() != 0; }
  /// What its last floor recommends.
  double getCombat() const;
  const Value& getCondition() const { return _row["Condition"]; }
  const Value& getFirstReward() const { return _row["FirstReward"]; }

 private:
  World& _world;
  RowOf<"MythPoint"> _row;
};

}  // namespace qel
