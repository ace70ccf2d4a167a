#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/effect/EffectManager.h"

namespace qel {

enum class SectLockType { kLock = 0, kUnLock = 1 };

/// A pose of a school: it gives attributes that grow with its level, and a special skill that grows in steps.
class SectPosture {
 public:
  SectPosture(World& world, std::string id, int index);

  const std::string& getId() const { return _id; }
  /// The row of "SectPosture".
  const Value& getConfig() const { return _config; }
  int getIndex() const { return _index; }
  std::string getSectId() const { return _config["Sect"].text(); }
  int getLevel() const { return _data.level; }
  int getMaxLevel() const { return static_cast<int>(_config["LevelData"].size()) - 1; }
  int getQuality() const { return _data.quality; }
  SectLockType getLock() const { return _data.lock; }
  /// The server has named it at least once.
  bool getShow() const { return _show; }
  std::string getName() const;
  std::string getDesc() const;

  /// The row of "SectPostureLevel" of its level.
  const Value& getLevelConfig() const;
  /// For the next level; empty at the last one.
  Amounts getUpgradeCostItem() const;
  const Value& getLevelCondition() const { return getLevelConfig()["LevelCondition"]; }

  /// The rows of "SkillAttrEffect" behind its two skills, or "".
  std::string getSkillAttrId() const { return firstEffect(_config["Skill"].text()); }
  std::string getSpAttrId() const { return firstEffect(getSpSkillId()); }
  std::string getSpSkillId() const { return _config["SpSkill"]["attr"].text(); }
  /// How many of its steps the level has reached; the posture's own level unless another is named.
  int getSpSkillLevel(int level = -1) const;

  /// `buff` raises the attributes by that share.
  void sync(const Value& posture, double buff);

 private:
  struct Data {
    int level = 0, quality = 0;
    SectLockType lock = SectLockType::kLock;
    template <class F>
    void fields(F& f) {
      f("level", level);
      f("quality", quality);
      f("lock", lock);
    }
  };
  std::string firstEffect(const std::string& skillId) const;

  World& _world;
  std::string _id;
  int _index;
  const Value& _config;
  Data _data;
  bool _show = false;
  SkillEffect _attributes;
  SkillEffect _special;
};

}  // namespace qel
