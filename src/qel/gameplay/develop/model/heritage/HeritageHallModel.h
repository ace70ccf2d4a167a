#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"
#include "qel/gameplay/develop/model/heritage/HeritageHero.h"

namespace qel {

class HeritageHallList;

enum class HeritageHallState { kLock = 0, kCanUnLock = 1, kUnLock = 2 };
enum class HeritageSkillState { kLock = 0, kCanUnLock = 1, kActive = 2 };

/// A step by step bonus of a slot: for the stars or the quality of its hero, or for how many masks hang in all.
class HeritageBonusModel {
 public:
  HeritageBonusModel(World& world, const HeritageHallList& halls, const Value& config)
      : _world(world), _halls(halls), _config(config) {}
  /// The row of "HeritageHeroBonus".
  const Value& getConfig() const { return _config; }
  /// 0 while locked.
  int getLevel() const;
  int getMaxLevel() const { return static_cast<int>(_config["MaxLevel"].integer()); }
  double getRate() const {
    return getLevel() ? _config["Rate"].at(static_cast<std::size_t>(getLevel() - 1)).number() : 0;
  }

 private:
  World& _world;
  const HeritageHallList& _halls;
  const Value& _config;
};

/// A place in a hall. It belongs to one hero of the roster and holds one of that hero's masks.
class HeritageSlotModel {
 public:
  HeritageSlotModel(World& world, const HeritageHallList& halls, std::string id, std::string heroId);

  const std::string& getId() const { return _id; }
  const std::string& getHeroId() const { return _heroId; }
  /// The mask that hangs here, or "".
  const std::string& getCurHeroId() const { return _current; }
  HeritageHero* getHeroById(std::string_view heritageId) const;
  HeritageHero* getCurHero() const { return getHeroById(_current); }
  const std::vector<std::unique_ptr<HeritageHero>>& getHeroes() const { return _heroes; }
  const std::vector<HeritageBonusModel>& getBonusList() const { return _bonuses; }
  /// By how much its mask gives more.
  double getSubRate() const;

  void sync(const Value& slot);

 private:
  std::string _id, _heroId, _current;
  std::vector<std::unique_ptr<HeritageHero>> _heroes;
  std::vector<HeritageBonusModel> _bonuses;
};

class HeritageHallModel;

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
  std::string getIconAnim() const;
  void sync(const Value& skill);

 private:
  World& _world;
  const HeritageHallModel& _hall;
  std::string _skillId;
  int _level = 0;
  SkillEffect _effect;
};

/// One of the mask halls.
class HeritageHallModel {
 public:
  HeritageHallModel(World& world, const HeritageHallList& halls, std::string id);

  const std::string& getId() const { return _id; }
  /// The row of "HeritageHall".
  const Value& getConfig() const { return _config; }
  std::string getHallName() const;
  /// Text keys.
  std::string getHallDesc() const { return _config["HallDesc"].text(); }
  std::string getDesc() const { return _config["Desc"].text(); }
  int getIsOpen() const { return static_cast<int>(_config["Isopen"].integer()); }
  int getUnlockLevel() const { return static_cast<int>(_config["UnlockLevel"].integer()); }
  int getVisualLevel() const { return static_cast<int>(_config["VisualLevel"].integer()); }
  std::string getListBackground() const { return _config["ListBackground"].text(); }
  std::string getBgAnim() const { return _config["BgAnim"].text(); }
  std::vector<std::string> getHeroList() const;
  HeritageHallState getStatus() const;

  const std::vector<std::unique_ptr<HeritageSlotModel>>& getSlotList() const { return _slots; }
  HeritageSlotModel* getSlotById(std::string_view slotId) const;
  HeritageHallSkill& getSkill() const { return *_skill; }
  /// The worth of the masks that hang here.
  double getTotalValue() const;

  void sync(const Value& hall);
  /// Puts in force what the masks give; bonuses may have changed with the heroes.
  void refreshEffects();
  /// Run `look` while another mask hangs there, or while the skill has another level.
  void imagineMask(std::string_view slotId, std::string_view heritageId, const std::function<void()>& look);
  void imagineSkill(int level, const std::function<void()>& look);

 private:
  World& _world;
  std::string _id;
  const Value& _config;
  bool _unlocked = false;
  std::vector<std::unique_ptr<HeritageSlotModel>> _slots;
  std::unique_ptr<HeritageHallSkill> _skill;
  SkillEffect _effect;
};

}  // namespace qel
