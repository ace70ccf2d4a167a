#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/myth/model/MythMapRow.h"

namespace qel {

class World;

/// One of the three maps: a row of "MythMap".
class MythMap {
 public:
  MythMap(World& world, std::string_view id);
  std::string getId() const { return _row.id; }
  int getIndex() const { return _row.index; }
  std::string getSceneId() const { return _row.sceneId; }
  std::string getTitle() const;
  std::string getImg() const { return _row.img; }
  std::string getBattleMatrix() const { return _row.battleMatrix; }
  const Value& getUnlockCondition() const { return _row.unlockCondition; }
  const std::vector<std::string>& getTasksList() const { return _row.dPTask; }
  /// The share of a hero's usual combat that he has on this map.
  double getInherit() const { return _row.inherit; }
  std::string getShowModel() const { return _row.showModel; }
  const std::vector<std::string>& getPoints() const { return _row.points; }

 private:
  World& _world;
  const MythMapRow& _row;
};

}  // namespace qel
