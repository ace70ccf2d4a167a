#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/stage/model/BaseStagePoint.h"

namespace qel {

class BaseStage;

/// A box of a map that can be opened once the player has `stars` stars on the map.
struct MapBox {
  int stars = 0;
  std::string rewardId;
  StageBoxState boxState = StageBoxState::kCannotReceive;
  // The state before the latest change.
  StageBoxState lastState = StageBoxState::kCannotReceive;
};

/// One map of a campaign: its points in order, and its star boxes. Pointers to its points stay valid.
class BaseStageMap {
 public:
  BaseStageMap(World& world, std::string id, int index, const BaseStage& owner);
  virtual ~BaseStageMap() = default;

  const std::string& getId() const { return _id; }
  /// The map's number in the campaign, from 1.
  int getIndex() const { return _index; }
  const BaseStage& getOwner() const { return _owner; }
  const Value& getConfig() const { return _config; }
  std::string getName() const;
  std::string getDesc() const;

  /// `index` counts from 1; null when there is no such point. Hidden points and minigames are found only by their id.
  BaseStagePoint* getPointByIndex(int index) const;
  BaseStagePoint* getPointById(std::string_view id) const;
  /// The hidden point; null on most maps.
  BaseStagePoint* getHiddenPoint() const { return _hiddenPoint.get(); }
  /// An optional minigame; null on most maps. No later point requires it.
  BaseStagePoint* getGamePoint() const { return _gamePoint.get(); }
  int getPointCount() const { return static_cast<int>(_points.size()); }
  int getPassPointCount() const;
  int getCurrentStarCount() const;
  int getTotalStarCount() const;

  /// A map opens when the map before it is passed.
  virtual Unlock isUnlock() const;
  bool isPass() const { return getPointCount() > 0 && getPassPointCount() == getPointCount(); }

  const std::vector<MapBox>& getMapBoxData() const { return _boxes; }
  /// Updates points and boxes with the server's data. The first call makes the points.
  virtual void sync(const Value& data);

 protected:
  virtual std::unique_ptr<BaseStagePoint> makePoint(const std::string& id, int index) = 0;
  virtual std::unique_ptr<BaseStagePoint> makeHidePoint(const std::string&, int) { return nullptr; }

  World& _world;

 private:
  void makePoints();
  void syncBoxes(const Value& taken);

  const std::string _id;
  const int _index;
  const BaseStage& _owner;
  const Value& _config;
  std::vector<std::unique_ptr<BaseStagePoint>> _points;
  std::unique_ptr<BaseStagePoint> _hiddenPoint, _gamePoint;
  std::vector<MapBox> _boxes;
};

}  // namespace qel
