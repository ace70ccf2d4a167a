#pragma once

#include "config/RowOf.h"

namespace qel {

class HeritageHallList;
class World;

/// A bonus of a slot that grows with the stars or the quality of the slot's hero, or with the masks in all halls.
class HeritageBonusModel {
 public:
  HeritageBonusModel(World& world, const HeritageHallList& halls, RowOf<"HeritageHeroBonus"> config)
      : _world(world), _halls(halls), _config(config) {}
  RowOf<"HeritageHeroBonus"> getConfig() const { return _config; }
  /// The level of the bonus; 0 while it is locked.
  int getLevel() const;
  int getMaxLevel() const { return _config["MaxLevel"].asInt(); }
  double getRate() const {
    return getLevel() ? _config["Rate"].at(static_cast<std::size_t>(getLevel() - 1)).number() : 0;
  }

 private:
  World& _world;
  const HeritageHallList& _halls;
  RowOf<"HeritageHeroBonus"> _config;
};

}  // namespace qel
