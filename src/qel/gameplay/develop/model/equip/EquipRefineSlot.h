#pragma once

#include <optional>
#include <string>

#include "common/Fields.h"
#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/effect/AttrEffect.h"

namespace qel {

class HeroEquip;
class World;

enum class EquipRefineSlotState { kLock = 0, kUnLock = 1 };
/// In which colour screens write an attribute's name.
enum class EquipRefineAttrShowType { kNormal = 0, kAddBase = 1 };

/// A refined number, and by how much the limit of its slot was raised. Each is absent until there is one.
struct RefineAttr {
  std::optional<double> num;
  std::optional<double> limit;
  FIELDS(num, limit)
  bool present() const { return num.has_value(); }
};

/// One refined attribute of a piece of equipment.
class EquipRefineSlot {
 public:
  EquipRefineSlot(World& world, const HeroEquip& equip, std::string slotId);

  const std::string& getSlotId() const { return _slotId; }
  /// The row of "HeroEquipRefine".
  RowOf<"HeroEquipRefine"> getConfig() const { return _config; }
  std::string getAttr() const { return _config["Attr"].text(); }
  EquipRefineAttrShowType getAddEquipAttr() const {
    return static_cast<EquipRefineAttrShowType>(_config["AddEquipAttr"].integer());
  }
  const Value& getUnlockCondition() const { return _config["UnlockCondition"]; }
  std::string getUnlockConditionDesc() const { return _config["UnlockConditionDesc"].text(); }

  /// Slots open with the piece's stars.
  EquipRefineSlotState getLockState() const;
  bool isUnlocked() const { return getLockState() == EquipRefineSlotState::kUnLock; }

  /// The refined number in force, and the raise of its limit.
  const RefineAttr& getAttribute() const { return _data.equipRefineAttr; }
  /// The result of the last refining as `num`, until it is saved.
  const RefineAttr& getPreviewAttribute() const { return _data.tempAttrRefine; }
  /// The result of the last raise as `limit`, until it is saved or thrown away.
  const RefineAttr& getLimitAttribute() const { return _data.tempUpperLimit; }
  /// The type of the refined attribute; "" while nothing was refined.
  std::string getShowAttrType() const { return getAttribute().present() ? getAttr() : std::string(); }
  /// A number or a limit of this slot as screens show it.
  std::string shown(double number) const;
  /// The difference between two numbers as screens show them: "+1" from 1.9 to 2.1, and "+0" from 2.1 to 2.9.
  std::string shownChange(double from, double to) const;
  /// The smallest step that screens can show.
  double smallestShown() const;

  /// The highest number that refining can reach now, and once the last raise is saved.
  double getRefineLimit() const { return limitOfQuality() + getAttribute().limit.value_or(0); }
  double getRaisedLimit() const { return limitOfQuality() + getLimitAttribute().limit.value_or(0); }
  /// By how much the limit may be raised in all at this quality.
  double getHighestRaise() const;
  bool isRefineLimitMax() const { return getAttribute().limit.value_or(0) >= getHighestRaise(); }
  std::string getModfRefineLimit() const { return shown(getRefineLimit()); }

  /// kLock while the number doesn't count, because the piece's growth was taken back (see Reborn). It counts again once
  /// the piece has grown back to where it was.
  EquipRefineSlotState getRebornLock() const { return _data.rebornLock; }
  /// Whether the piece has too few stars for the slot, or too low a quality for its number. Growth may have been taken
  /// back since the number was refined.
  bool isOutOfReach() const { return !isUnlocked() || getAttribute().num.value_or(0) > getRefineLimit(); }
  /// The number is at its limit, so another roll could only lower it.
  bool isFull() const { return getAttribute().num.value_or(0) >= getRefineLimit(); }
  bool canRefine() const { return isUnlocked() && getRebornLock() == EquipRefineSlotState::kUnLock; }

  /// What the refined number gives the hero: nothing without a number, or while getRebornLock is kLock.
  std::vector<AttrEffect> createEffectData() const;

  void synchronize(const Value& slot);
  /// For previews of another star or quality: works out getRebornLock anew.
  void refreshRebornLock();
  /// For previews of another number: replaces the attribute and returns the old one.
  RefineAttr swapAttribute(RefineAttr attribute);

 private:
  struct Data {
    RefineAttr equipRefineAttr, tempAttrRefine, tempUpperLimit;
    EquipRefineSlotState rebornLock = EquipRefineSlotState::kUnLock;
    FIELDS(equipRefineAttr, tempAttrRefine, tempUpperLimit, rebornLock)
  };
  double limitOfQuality() const;

  World& _world;
  const HeroEquip& _equip;
  std::string _slotId;
  RowOf<"HeroEquipRefine"> _config;
  Data _data;
};

}  // namespace qel
