#pragma once

#include <optional>
#include <string>

#include "common/Value.h"
#include "qel/gameplay/develop/model/effect/AttrEffect.h"

namespace qel {

class HeroEquip;
class World;

enum class EquipRefineSlotState { kLock = 0, kUnLock = 1 };
enum class EquipRefineAttrShowType { kNormal = 0, kAddBase = 1 };

/// A refined number with how far it may grow. Both are absent until the slot was refined once.
struct RefineAttr {
  std::optional<double> num;
  std::optional<double> limit;
  template <class F>
  void fields(F& f) {
    f("num", num);
    f("limit", limit);
  }
  bool present() const { return num.has_value(); }
};

/// One refined attribute of a piece of costume.
class EquipRefineSlot {
 public:
  EquipRefineSlot(World& world, const HeroEquip& equip, std::string slotId);

  const std::string& getSlotId() const { return _slotId; }
  /// The row of "HeroEquipRefine".
  const Value& getConfig() const { return _config; }
  std::string getAttr() const { return _config["Attr"].text(); }
  EquipRefineAttrShowType getAddEquipAttr() const {
    return static_cast<EquipRefineAttrShowType>(_config["AddEquipAttr"].integer());
  }
  const Value& getUnlockCondition() const { return _config["UnlockCondition"]; }
  std::string getUnlockConditionDesc() const { return _config["UnlockConditionDesc"].text(); }

  /// Open from a star of the piece on.
  EquipRefineSlotState getLockState() const;
  bool isUnlocked() const { return getLockState() == EquipRefineSlotState::kUnLock; }

  /// In force; the last result, not yet taken; the last raised limit, not yet taken.
  const RefineAttr& getAttribute() const { return _data.equipRefineAttr; }
  const RefineAttr& getPreviewAttribute() const { return _data.tempAttrRefine; }
  const RefineAttr& getLimitAttribute() const { return _data.tempUpperLimit; }
  /// "" while there is nothing to show.
  std::string getShowAttrType() const { return getAttribute().present() ? getAttr() : std::string(); }

  /// How far the attribute may grow now, and how far that limit itself may be raised at this quality.
  double getRefineLimit() const;
  double getHighestLimit() const;
  bool isRefineLimitMax() const { return getRefineLimit() >= getHighestLimit(); }
  std::string getModfRefineLimit() const;

  /// Nothing without a number or while a fresh sheet holds it back.
  std::vector<AttrEffect> createEffectData() const;

  void synchronize(const Value& slot);
  /// Takes the preview over for a look, and gives back what was there.
  RefineAttr swapAttribute(RefineAttr attribute);

 private:
  struct Data {
    RefineAttr equipRefineAttr, tempAttrRefine, tempUpperLimit;
    EquipRefineSlotState rebornLock = EquipRefineSlotState::kUnLock;
    template <class F>
    void fields(F& f) {
      f("equipRefineAttr", equipRefineAttr);
      f("tempAttrRefine", tempAttrRefine);
      f("tempUpperLimit", tempUpperLimit);
      f("rebornLock", rebornLock);
    }
  };
  World& _world;
  const HeroEquip& _equip;
  std::string _slotId;
  const Value& _config;
  Data _data;
};

}  // namespace qel
