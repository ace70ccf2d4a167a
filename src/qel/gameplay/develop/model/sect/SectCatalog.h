#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"
#include "qel/gameplay/develop/model/sect/SectNode.h"

namespace qel {

/// The catalog of a sect. Its level opens postures and gives attributes.
class SectCatalog {
 public:
  /// `config` is a row of "SectCatalog".
  SectCatalog(World& world, RowOf<"SectCatalog"> config);

  RowOf<"SectCatalog"> getConfig() const { return _config; }
  int getLevel() const { return _data.level; }
  int getMaxLevel() const { return static_cast<int>(_config["CatalogCost"].at(0)["amount"].size()); }
  SectLockType getLock() const { return _data.lock; }
  /// What players call a catalog; the same for all sects.
  std::string getName() const;

  /// The price of the next level; empty at the highest level.
  Amounts getUpgradeCostItem() const;
  /// The cool-down after the raise to the current level.
  SectCoolDown getCDData() const;
  struct Unlock {
    std::string unlockId;
    // "System" or "Posture"
    std::string type;
  };
  /// What the next level opens.
  std::vector<Unlock> getNextLevelUnlock() const;
  /// What the catalog gives at its level.
  std::optional<AttrEffectFormula::AttrMap> getAttrMap() const;

  /// `catalog` holds all its data, not only changes; null when there is none.
  void sync(const Value& catalog);

 private:
  struct Data {
    int level = 0;
    SectLockType lock = SectLockType::kLock;
    FIELDS(level, lock)
  };

  World& _world;
  RowOf<"SectCatalog"> _config;
  Data _data;
  SkillEffect _effect;
};

}  // namespace qel
