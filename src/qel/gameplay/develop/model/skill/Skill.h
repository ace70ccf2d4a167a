#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Fields.h"
#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class Hero;
class SkillPrototype;
class World;

enum class SkillLockState { kLock = 0, kCanUnLock = 1, kUnLock = 2 };

/// A skill that a hero has in one of its slots.
class Skill {
 public:
  Skill(World& world, const Hero& owner, std::string slotId, std::string kind, std::string skillId);

  const std::string& getSlotId() const { return _slotId; }
  /// A SkillSlotType.
  const std::string& getSlotType() const { return _kind; }
  /// The skill in the slot now. An awakening or a broken potential may have put it in place of getBaseSkillId().
  std::string getSkillId() const;
  const std::string& getBaseSkillId() const { return _skillId; }
  const SkillPrototype& getSkillPrototype() const;
  RowOf<"Skill"> getConfig() const;
  std::string getName() const;
  std::string getType() const;
  int getQuality() const;

  /// 0 while the skill is locked. The star skill rises with the hero's stars, and is locked until they give it a level.
  int getLevel() const;
  /// kCanUnLock: the hero has the star for it.
  SkillLockState getLockState() const;
  bool getLock() const { return getLockState() != SkillLockState::kUnLock; }

  /// The description at `level`; -1 means the skill's own level.
  std::string getDesc(int level = -1) const;
  std::vector<std::string> getBattleEffectsDesc() const;
  /// The description with what a broken potential adds; "" while no such potential is in force.
  std::string getPotentialDesc() const;

  void synchronize(const Value& skill);

 private:
  struct Data {
    int level = 1;
    SkillLockState lock = SkillLockState::kLock;
    FIELDS(level, lock)
  };
  World& _world;
  const Hero& _owner;
  std::string _slotId, _kind, _skillId;
  bool _opensByStar = false;
  Data _data;
};

}  // namespace qel
