#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"

namespace qel {

class HeritageHallModel;

enum class HeritageSkillState { kLock = 0, kCanUnLock = 1, kActive = 2 };

/// Whether the hero has this flag of the mask halls. A hero that the player doesn't own has only the flags of its row.
bool hasHeritageFlag(World& world, std::string_view heroId, std::string_view flag);

/// The skill of a hall. It helps heroes that have one of its flags.
class HeritageHallSkill {
 public:
  HeritageHallSkill(World& world, const HeritageHallModel& hall, std::string skillId);
  const std::string& getId() const { return _skillId; }
  const std::string& getSkillId() const { return _skillId; }
  std::string getName() const;
  /// The level of the skill; 0 until it is unlocked.
  int getLevel() const { return _level; }
  int getMaxLevel() const;
  HeritageSkillState getStatus() const;
  /// The heritage value that its next level asks for.
  double getNeedValue() const;
  Amounts getCost() const;
  std::vector<std::string> getTag() const;
  /// Whether one of the heroes has a flag of the skill. If so, the skill helps their whole side in battle.
  bool helpsAnyOf(const std::vector<std::string>& heroes) const;
  /// How much the skill counts for a hero, by the hero's flags: 1 with one main flag, less with only a secondary one,
  /// more than 1 with several, 0 without any.
  double factorFor(const std::function<bool(const std::string& flag)>& hasFlag) const;
  std::string getIconAnim() const;
  void sync(const Value& skill);

 private:
  World& _world;
  const HeritageHallModel& _hall;
  std::string _skillId;
  int _level = 0;
  SkillEffect _effect;
};

}  // namespace qel
