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

/// Whether a hero is a friend of the halls with this flag. One that somebody else lends is as everybody knows it.
bool hasHeritageFlag(World& world, std::string_view heroId, std::string_view flag);

/// The skill of a hall: for the heroes with its flags.
class HeritageHallSkill {
 public:
  HeritageHallSkill(World& world, const HeritageHallModel& hall, std::string skillId);
  const std::string& getId() const { return _skillId; }
  const std::string& getSkillId() const { return _skillId; }
  std::string getName() const;
  /// 0 until it is unlocked.
  int getLevel() const { return _level; }
  int getMaxLevel() const;
  HeritageSkillState getStatus() const;
  /// The heritage value that its next level asks for.
  double getNeedValue() const;
  Amounts getCost() const;
  std::vector<std::string> getTag() const;
  /// Then the skill helps the whole side of these heroes in battle.
  bool hasFriendAmong(const std::vector<std::string>& heroes) const;
  /// For how much of a friend somebody with some of its flags counts: one who has only a second flag in part, whoever
  /// has several for more than one. 0 for a stranger.
  double shareOf(const std::function<bool(const std::string& flag)>& hasFlag) const;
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
