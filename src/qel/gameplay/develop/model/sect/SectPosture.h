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

/// A pose of a sect: it gives attributes that grow with its level, and a special skill that grows in steps.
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
  /// The server has named it.
  bool getShow() const { return _show; }
  std::string getName() const;
  std::string getDesc() const;

  /// The row of "SectPostureLevel" that takes it from its level to the next; null at the last one.
  RowOf<"SectPostureLevel"> getLevelConfig() const { return levelConfig(_data.level); }
  /// For the next level; empty at the last one. After the posture's own level unless another is named.
  Amounts getUpgradeCostItem(int level = -1) const;
  /// After the raise to its level.
  SectCoolDown getCDData() const;
  /// The quality that it takes on at its level and has not yet; 0 when there is none.
  int getCurQualityUp() const;

  /// The rows of "SkillAttrEffect" behind its two skills, or "".
  std::string getSkillAttrId() const { return firstEffect(_config["Skill"].text()); }
  std::string getSpAttrId() const { return firstEffect(getSpSkillId()); }
  std::string getSpSkillId() const { return _config["SpSkill"]["attr"].text(); }
  /// How many of its steps the level has reached; the posture's own level unless another is named.
  int getSpSkillLevel(int level = -1) const;

  using AttrMap = std::optional<AttrEffectFormula::AttrMap>;
  /// What it gives, if that counts everywhere (`isAllEvn`), or if it counts in single environments only (not
  /// `isAllEvn`); else nothing. The posture's own level unless another is named.
  AttrMap getAttrMapByEvn(bool isAllEvn, int level = -1) const;
  AttrMap getSpAttrIdMapByEvn(bool isAllEvn) const { return attrMap(getSpAttrId(), getSpSkillLevel(), isAllEvn); }

  /// All that is known of it; null when that is nothing. `buff` raises the attributes by that share.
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
  bool _show = false;
  SkillEffect _attributes;
  SkillEffect _special;
};

}  // namespace qel
