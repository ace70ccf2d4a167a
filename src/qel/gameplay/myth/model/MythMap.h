#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

class World;

/// One of the three maps: a row of "MythMap".
class MythMap {
 public:
  MythMap(World& world, std::string_view id);
  std::string getId() const { return _row["Id"].text(); }
  int getIndex() const { return static_cast<int>(_row["Index"].integer()); }
  std::string getSceneId() const;
  std::string getTitle() const;
  std::string getImg() const { return _row["Img"].text(); }
  std::string getBattleMatrix() const { return _row["BattleMatrix"].text(); }
  const Value& getUnlockCondition() const { return _row["UnlockCondition"]; }
  const Value& getTasksList() const { return _row["DPTask"]; }
  /// The share of his strength that a hero of the player's brings along.
  double getInherit() const { return _row["Inherit"].number(1); }
  std::string getShowModel() const { return _row["ShowModel"].text(); }
  std::vector<std::string> getPoints() const;

 private:
  World& _world;
  const Value& _row;
};

}  // namespace qel
