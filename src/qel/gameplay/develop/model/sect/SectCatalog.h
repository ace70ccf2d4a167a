#pragma once

#include <string>

#include "common/Value.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/effect/EffectManager.h"

namespace qel {

/// The book of a school: its level opens poses and gives attributes.
class SectCatalog {
 public:
  /// `config` is a row of "SectCatalog".
  SectCatalog(World& world, const Value& config);

  const Value& getConfig() const { return _config; }
  int getLevel() const { return _level; }
  int getMaxLevel() const;
  /// For the next level; empty at the last one.
  Amounts getUpgradeCostItem() const;
  struct Unlock {
    std::string unlockId;
    std::string type;  // "System" or "Posture"
  };
  /// What the next level opens.
  std::vector<Unlock> getNextLevelUnlock() const;

  void sync(const Value& catalog);

 private:
  const Value& _config;
  int _level = 0;
  SkillEffect _effect;
};

}  // namespace qel
