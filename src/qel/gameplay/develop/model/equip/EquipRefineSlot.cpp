/*
 * Works out the state and limits of one refine slot from three sources: its config row, the
 * piece's current stars and quality, and the numbers that synchronize reads. The star lock and the
 * limits are computed on each call, so they follow the piece at once. The reborn lock is stored
 * and changes only through synchronize or refreshRebornLock.
 */
#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"

#include <cmath>
#include <utility>

#include "common/Fields.h"
#include "common/Number.h"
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
      _config(world.config().requireRow<"HeroEquipRefine">(_slotId)) {}

EquipRefineSlotState EquipRefineSlot::getLockState() const {
  return _equip.getStar() >= getUnlockCondition()["star"].integer() ? EquipRefineSlotState::kUnLock
                                                                    : EquipRefineSlotState::kLock;
}

std::string EquipRefineSlot::shown(double number) const {
  return HeroAttrTypeConfig::changePercentAttrNumStr(getAttr(), number);
}

// Each number is cut to whole steps before subtracting, so the result matches the two numbers on
// screen. For a percentage, 0.01239 is 123 steps and 0.01251 is 125, which gives "+" and
// shown(0.0002). The sign is added here, so shown gets the absolute value.
std::string EquipRefineSlot::shownChange(double from, double to) const {
  const auto steps = [this](double number) { return floorFixed(number / smallestShown()); };
  const double change = steps(to) - steps(from);
  return (change < 0 ? "-" : "+") + shown(std::abs(change) * smallestShown());
}

double EquipRefineSlot::smallestShown() const { return HeroAttrTypeConfig::isAttPercentType(getAttr()) ? 0.0001 : 1; }

// Qualities are text keys in the table: quality 20 is looked up as "20". A quality without an
// entry takes InitiaLimit.
double EquipRefineSlot::limitOfQuality() const {
  const Value& byQuality = _config["EquipQualityLimit"][std::to_string(_equip.getQuality())];
  return byQuality.isNull() ? _config["InitiaLimit"].number() : byQuality.number();
}

// This is a raise and not a limit: a quality limit of 100 with a constant of 0.5 allows 50 more,
// so 150 in all.
double EquipRefineSlot::getHighestRaise() const {
  return limitOfQuality() * _world.config().constant("HeroEquipRefine_UpLimit_Max").number();
}

std::vector<AttrEffect> EquipRefineSlot::createEffectData() const {
  const double number = getAttribute().num.value_or(0);
  if (number <= 0 || getRebornLock() == EquipRefineSlotState::kLock) return {};
  return {AttrEffectFormula::createEffect(getAttr(), number)};
}

void EquipRefineSlot::synchronize(const Value& slot) {
  fields::Reader reader{slot};
  _data.fields(reader);
}

// Call it after the piece's stars or quality have changed, because isOutOfReach reads them from
// the piece. A number of 30 over a limit of 20 becomes kLock. A slot without a number keeps the
// lock it has.
void EquipRefineSlot::refreshRebornLock() {
  if (getAttribute().present())
    _data.rebornLock = isOutOfReach() ? EquipRefineSlotState::kLock : EquipRefineSlotState::kUnLock;
}

// Only the saved attribute is exchanged; the reborn lock and the unsaved results stay. A second
// call with the returned value undoes the first.
RefineAttr EquipRefineSlot::swapAttribute(RefineAttr attribute) {
  return std::exchange(_data.equipRefineAttr, attribute);
}

}  // namespace qel
