#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/stage/model/BaseStageMap.h"

namespace qel {

class Stages;

/// One of the campaigns, such as the main or the elite campaign, with its maps in order.
class BaseStage {
 public:
  /// `systemName` is the row of UnlockSystem that unlocks the campaign; "" for a campaign that is always open.
  BaseStage(World& world, const Stages& owner, std::string_view type, std::string systemName);

  /// All campaigns of the player.
  const Stages& getOwner() const { return _owner; }

  /// A StageType.
  const std::string& getType() const { return _type; }
  /// The row of UnlockSystem that opens the campaign, or "".
  const std::string& getSystemName() const { return _systemName; }
  int getMapCount() const { return static_cast<int>(_maps.size()); }
  /// `index` counts from 1; null when there is no such map.
  BaseStageMap* getMapByIndex(int index) const;
  BaseStageMap* getMapById(std::string_view id) const;

  /// How many maps are open, counted from the first one.
  int getUnlockMapCount() const;
  int getPassPointCount() const;
  /// The number of the last passed map, from 1; 0 when no map is passed.
  int getMaxPassMapIndex() const;
  Unlock isUnlock() const;

  /// `maps` has the server's data of each map by its id.
  void sync(const Value& maps);

 private:
  World& _world;
  const Stages& _owner;
  const std::string _type;
  const std::string _systemName;
  std::vector<std::unique_ptr<BaseStageMap>> _maps;
};

}  // namespace qel
