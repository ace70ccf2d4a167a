#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "common/Fields.h"
#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"
#include "qel/gameplay/develop/model/sect/SectNode.h"

namespace qel {

/// A posture of a sect. It gives attributes that grow with its level, and a special skill that grows in steps.
class SectPosture {
 public:
  SectPosture(World& world, std::string id, int index);

  const std::string& getId() const { return _id; }
  /// The row of "SectPosture".
  RowOf<"SectPosture"> getConfig() const { return _config; }
  int getIndex() const { return _index; }
  std::string getSectId() const { return _config["Sect"].text(); }
  int getLevel() const { return _data.level; }
  int getMaxLevel() const { return static_cast<int>(_config["LevelData"].size()); }
  int getQuality() const { return _data.quality; }
  SectLockType getLock() const { return _data.lock; }
  /// Whether the player's data has the posture.
  bool isOwned() const { return _isOwned; }
  std::string getName() const;
  std::string getDesc() const;

  /// The row of "SectPostureLevel" for the step to the next level; null at the highest level.
  RowOf<"SectPostureLevel"> getLevelConfig() const { return levelConfig(_data.level); }
  /// The price from `level` to the next; empty at the highest level. -1 means the posture's own level.
  Amounts getUpgradeCostItem(int level = -1) const;
  /// The cool-down after the raise to the current level.
  SectCoolDown getCDData() const;
  /// The quality that is due at the posture's level; 0 when there is none.
  int getCurQualityUp() const;

  /// The rows of "SkillAttrEffect" that belong to the normal and the special skill, or "".
  std::string getSkillAttrId() const { return firstEffect(_config["Skill"].text()); }
  std::string getSpAttrId() const { return firstEffect(getSpSkillId()); }
  std::string getSpSkillId() const { return _config["SpSkill"]["attr"].text(); }
  /// The level of the special skill when the posture has `level`; -1 means the posture's own level.
  int getSpSkillLevel(int level = -1) const;

  using AttrMap = std::optional<AttrEffectFormula::AttrMap>;
  /// What the posture gives in all environments (`isAllEvn`) or only in single ones (not `isAllEvn`); empty when it
  /// gives nothing of that kind. -1 means the posture's own level.
  AttrMap getAttrMapByEvn(bool isAllEvn, int level = -1) const;
  AttrMap getSpAttrIdMapByEvn(bool isAllEvn) const { return attrMap(getSpAttrId(), getSpSkillLevel(), isAllEvn); }

  /// `posture` holds all its data, not only changes; null when there is none. `buff`: see Sect::postureBuff.
  void sync(const Value& posture, double buff);

 private:
  struct Data {
    int level = 0, quality = 0;
    SectLockType lock = SectLockType::kLock;
    FIELDS(level, quality, lock)
  };
  RowOf<"SectPostureLevel"> levelConfig(int level) const;
  std::string firstEffect(const std::string& skillId) const;
  AttrMap attrMap(const std::string& effectId, int level, bool isAllEvn) const;

  World& _world;
  std::string _id;
  int _index;
  RowOf<"SectPosture"> _config;
  Data _data;
  bool _isOwned = false;
  SkillEffect _attributes;
  SkillEffect _special;
};

}  // namespace qel
