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

/// The book of a sect: its level opens poses and gives attributes.
class SectCatalog {
 public:
  /// `config` is a row of "SectCatalog".
  SectCatalog(World& world, RowOf<"SectCatalog"> config);

  RowOf<"SectCatalog"> getConfig() const { return _config; }
  int getLevel() const { return _data.level; }
  int getMaxLevel() const { return static_cast<int>(_config["CatalogCost"].at(0)["amount"].size()); }
  SectLockType getLock() const { return _data.lock; }
  /// All sects call it the same.
  std::string getName() const;

  /// For the next level; empty at the last one.
  Amounts getUpgradeCostItem() const;
  /// After the raise to its level.
  SectCoolDown getCDData() const;
  struct Unlock {
    std::string unlockId;
    // "System" or "Posture"
    std::string type;
  };
  /// What the next level opens.
  std::vector<Unlock> getNextLevelUnlock() const;
  /// What it gives at its level.
  std::optional<AttrEffectFormula::AttrMap> getAttrMap() const;

  /// All that is known of it; null when that is nothing.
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
