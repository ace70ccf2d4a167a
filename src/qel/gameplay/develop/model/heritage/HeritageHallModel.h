#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallSkill.h"
#include "qel/gameplay/develop/model/heritage/HeritageSlotModel.h"

namespace qel {

enum class HeritageHallState { kLock = 0, kCanUnLock = 1, kUnLock = 2 };

/// One of the mask halls.
class HeritageHallModel {
 public:
  HeritageHallModel(World& world, const HeritageHallList& halls, std::string id);

  const std::string& getId() const { return _id; }
  /// The row of "HeritageHall".
  RowOf<"HeritageHall"> getConfig() const { return _config; }
  std::string getHallName() const;
  /// The text key of the description; getDesc returns a key, too.
  std::string getHallDesc() const { return _config["HallDesc"].text(); }
  std::string getDesc() const { return _config["Desc"].text(); }
  int getIsOpen() const { return _config["Isopen"].asInt(); }
  int getUnlockLevel() const { return _config["UnlockLevel"].asInt(); }
  int getVisualLevel() const { return _config["VisualLevel"].asInt(); }
  std::string getListBackground() const { return _config["ListBackground"].text(); }
  std::string getBgAnim() const { return _config["BgAnim"].text(); }
  std::vector<std::string> getHeroList() const;
  HeritageHallState getStatus() const;

  const std::vector<std::unique_ptr<HeritageSlotModel>>& getSlotList() const { return _slots; }
  HeritageSlotModel* getSlotById(std::string_view slotId) const;
  HeritageHallSkill& getSkill() const { return *_skill; }
  /// The sum of the heritage values of the masks in this hall.
  double getTotalValue() const;

  void sync(const Value& hall);
  /// Works out anew what the masks give. Changes of heroes need this, too, because bonuses depend on them.
  void refreshEffects();
  /// Runs `look` while another mask hangs in the slot.
  void previewMask(std::string_view slotId, std::string_view heritageId, const std::function<void()>& look);
  /// Runs `look` while the skill of the hall counts as being of that level.
  void previewSkill(int level, const std::function<void()>& look);

 private:
  World& _world;
  std::string _id;
  RowOf<"HeritageHall"> _config;
  bool _unlocked = false;
  std::vector<std::unique_ptr<HeritageSlotModel>> _slots;
  std::unique_ptr<HeritageHallSkill> _skill;
  SkillEffect _effect;
};

}  // namespace qel
