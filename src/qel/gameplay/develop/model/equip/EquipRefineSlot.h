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

  /// Open from a star of the piece on.
  EquipRefineSlotState getLockState() const;
  bool isUnlocked() const { return getLockState() == EquipRefineSlotState::kUnLock; }

  /// What is in force; the `num` of the last refining and the `limit` of the last raise, neither taken yet.
  const RefineAttr& getAttribute() const { return _data.equipRefineAttr; }
  const RefineAttr& getPreviewAttribute() const { return _data.tempAttrRefine; }
  const RefineAttr& getLimitAttribute() const { return _data.tempUpperLimit; }
  /// "" while there is nothing to show.
  std::string getShowAttrType() const { return getAttribute().present() ? getAttr() : std::string(); }
  /// A number or a limit of this slot as screens show it.
  std::string shown(double number) const;
  /// The smallest number that it can show.
  double smallestShown() const;

  /// How far the attribute may grow now, and how far once the last raise is taken.
  double getRefineLimit() const { return limitOfQuality() + getAttribute().limit.value_or(0); }
  double getRaisedLimit() const { return limitOfQuality() + getLimitAttribute().limit.value_or(0); }
  /// By how much the limit may be raised in all at this quality.
  double getHighestRaise() const;
  bool isRefineLimitMax() const { return getAttribute().limit.value_or(0) >= getHighestRaise(); }
  std::string getModfRefineLimit() const { return shown(getRefineLimit()); }

  /// kLock while a fresh sheet holds the number back. It counts again once the piece has grown back to where it was.
  EquipRefineSlotState getRebornLock() const { return _data.rebornLock; }
  bool isOutOfReach() const { return !isUnlocked() || getAttribute().num.value_or(0) > getRefineLimit(); }
  /// Another roll could only take something away.
  bool isFull() const { return getAttribute().num.value_or(0) >= getRefineLimit(); }
  bool canRefine() const { return isUnlocked() && getRebornLock() == EquipRefineSlotState::kUnLock; }

  /// Nothing without a number or while it is held back.
  std::vector<AttrEffect> createEffectData() const;

  void synchronize(const Value& slot);
  /// For a look at another star or quality: what those would hold back, or free.
  void foreseeRebornLock();
  /// For a look at other numbers; gives back what was there.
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
