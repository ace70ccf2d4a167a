#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"

#include <utility>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"

namespace qel {

EquipRefineSlot::EquipRefineSlot(World& world, const HeroEquip& equip, std::string slotId)
    : _world(world),
      _equip(equip),
      _slotId(std::move(slotId)),
      _config(world.config().requireRecordById("HeroEquipRefine", _slotId)) {}

EquipRefineSlotState EquipRefineSlot::getLockState() const {
  return _equip.getStar() >= getUnlockCondition()["star"].integer() ? EquipRefineSlotState::kUnLock
                                                                    : EquipRefineSlotState::kLock;
}

double EquipRefineSlot::getRefineLimit() const {
  const Value& byQuality = _config["EquipQualityLimit"][std::to_string(_equip.getQuality())];
  const double limit = byQuality.isNull() ? _config["InitiaLimit"].number() : byQuality.number();
  return limit + getAttribute().limit.value_or(0);
}

double EquipRefineSlot::getHighestLimit() const {
  const double withoutRaising = getRefineLimit() - getAttribute().limit.value_or(0);
  return withoutRaising * (1 + _world.config().constant("HeroEquipRefine_UpLimit_Max").number());
}

std::string EquipRefineSlot::getModfRefineLimit() const {
  return HeroAttrTypeConfig::changePercentAttrNumStr(getAttr(), getRefineLimit());
}

std::vector<AttrEffect> EquipRefineSlot::createEffectData() const {
  const double number = getAttribute().num.value_or(0);
  if (number <= 0 || _data.rebornLock != EquipRefineSlotState::kUnLock) return {};
  return {{.attrType = std::string(HeroAttrTypeConfig::changeBaseAttrType(getAttr())),
           .attrNum = number,
           .elementType = AttrEffectFormula::getElementByConfig(getAttr())}};
}

void EquipRefineSlot::synchronize(const Value& slot) {
  fields::Reader reader{slot};
  _data.fields(reader);
}

RefineAttr EquipRefineSlot::swapAttribute(RefineAttr attribute) {
  return std::exchange(_data.equipRefineAttr, attribute);
}

}  // namespace qel
