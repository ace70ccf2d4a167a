/*
 * Computes what a piece of equipment gives, costs and asks, from config rows and the few numbers
 * in _data. Prices and conditions are mostly looked up by step through atStep, and attributes go
 * through getAttNumByIndex both for effects and for screens. The constructor sets the starting
 * quality and makes the slots, then synchronize fills in the player's data. The two previews swap
 * values in, run a callback and put the old values back. synchronize and both previews call
 * changed once the new values are in place, so that EffectManager hears of them.
 */
#include "qel/gameplay/develop/model/equip/HeroEquip.h"

#include "common/Fields.h"
#include "common/Number.h"
#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/effect/EffectManager.h"
#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"
#include "qel/gameplay/develop/model/equip/EquipStepRow.h"
#include "qel/gameplay/develop/model/hero/Hero.h"

namespace qel {

const RowKind EquipStepRow::kTable = readRows<EquipStepRow>("HeroEquipQuality");

namespace {

const EquipStepRow& stepOf(World& world, std::string_view id) { return world.config().row<EquipStepRow>(id); }

/// Lists count steps from 1; a step beyond the end costs or asks nothing.
const Value& atStep(const Value& list, int step) {
  // A step below 1 would wrap around in the cast, so it is sent to the index just behind the end.
  // With 5 entries, step 1 reads index 0, while steps 0 and 6 both read index 5, where nothing is.
  return list.at(step < 1 ? list.size() : static_cast<std::size_t>(step - 1));
}

std::int64_t whole(double amount) { return static_cast<std::int64_t>(floorFixed(amount)); }

// Each entry of `costs` is one item with its own list of amounts by step. Items that cost nothing
// at this step are left out, so the result can be empty.
Amounts costsAtStep(const Value& costs, int step) {
  Amounts amounts;
  for (const Value& cost : costs.items())
    if (const std::int64_t amount = atStep(cost["amount"], step).integer(); amount > 0)
      amounts.push_back({cost["id"].text(), amount});
  return amounts;
}

}  // namespace

double HeroEquipAttribute::getAttNumByIndex(World& world, std::string_view equipId, int star, int level,
                                            std::string_view qualityId, std::string_view attrType) {
  const auto piece = world.config().row<"HeroEquipBase">(equipId);
  const Value& ofStars = piece["StarBasic"][attrType];
  // An attribute that StarBasic doesn't name gives 0, even if the quality's row has growth for it.
  if (ofStars.isNull()) return 0;
  const Value& growth = stepOf(world, qualityId).equipAttr[attrType];
  const double sum =
      growth.at(0).number() + growth.at(1).number() * level + ofStars.at(static_cast<std::size_t>(star)).number();
  // Percentages get the star's bonus in the sum but no star rate on top.
  const double rate = HeroAttrTypeConfig::isAttrPercentageType(attrType)
                          ? 0
                          : piece["StarRate"][attrType].at(static_cast<std::size_t>(star)).number();
  return sum * (1 + rate) * piece["AttrRate"].number(1);
}

std::vector<HeroEquipAttribute::Attr> HeroEquipAttribute::getAttrList(World& world, std::string_view equipId, int star,
                                                                      int level, std::string_view qualityId) {
  std::vector<Attr> attrs;
  for (const auto& [type, growth] : stepOf(world, qualityId).equipAttr.members()) {
    const double number = getAttNumByIndex(world, equipId, star, level, qualityId, type);
    // Percentages are fractions, so rounding 0.15 down would leave 0.
    attrs.push_back({std::string(type), HeroAttrTypeConfig::isAttrPercentageType(type) ? number : floorFixed(number)});
  }
  return attrs;
}

HeroEquip::HeroEquip(World& world, const Hero& owner, std::string id, int index)
    : _world(world),
      _owner(owner),
      _id(std::move(id)),
      _index(index),
      _config(world.config().requireRow<"HeroEquipBase">(_id)) {
  startQuality();
  // Needs startQuality first, because the quality id is empty until then.
  world.config().requireRow<"HeroEquipQuality">(_data.qualityId);
  // The slots keep a reference to this piece, so it has to stay at its address. Their order is
  // that of the config, which getNextRefineStar and the previews use.
  for (const Value& slot : _config["HeroEquipRefineId"].items())
    _refineSlots.push_back(std::make_unique<EquipRefineSlot>(world, *this, slot.text()));
}

// Defined here because the header only declares EquipRefineSlot, and unique_ptr needs the whole
// type to delete it.
HeroEquip::~HeroEquip() = default;

void HeroEquip::startQuality() {
  _data.quality = _config["InitialQuality"].asInt(10);
  _data.qualityId = _config["EquiplQualityId"].text();
}

RowOf<"HeroEquipQuality"> HeroEquip::getQualityConfig() const {
  return _world.config().row<"HeroEquipQuality">(_data.qualityId);
}

// The level is checked first: a piece below the cap of its quality is at kLevel, even when no
// higher quality follows.
EquipDevelopStage HeroEquip::getCurDevelopStage() const {
  if (_data.level < stepOf(_world, _data.qualityId).level) return EquipDevelopStage::kLevel;
  return getNextQualityId().empty() ? EquipDevelopStage::kMaxQuality : EquipDevelopStage::kQuality;
}

// The constant has one condition for each star, so its length is the highest star.
bool HeroEquip::isMaxStar() const {
  return _data.star >= static_cast<int>(_world.config().constant("Equip_StarCondition").size());
}
bool HeroEquip::isMaxEvolve() const {
  return _data.evolve >= static_cast<int>(_world.config().constant("Equip_AwakenCondition").size());
}
// With 2 stars and no argument this reads step 3, the condition for the third star.
const Value& HeroEquip::getUpStarLimit(int star) const {
  return atStep(_world.config().constant("Equip_StarCondition"), star ? star : _data.star + 1);
}
const Value& HeroEquip::getUpEvolveLimit(int evolve) const {
  return atStep(_world.config().constant("Equip_AwakenCondition"), evolve ? evolve : _data.evolve + 1);
}

Amounts HeroEquip::getUpStarCost(int star) const {
  return costsAtStep(_config["StarUpCost"], star ? star : _data.star + 1);
}
Amounts HeroEquip::getUpEvolveCost(int evolve) const {
  return costsAtStep(_config["AwakenCost"], evolve ? evolve : _data.evolve + 1);
}

Amounts HeroEquip::getCostItemByQuality() const { return stepOf(_world, _data.qualityId).itemList; }

// The curve is read at the level being left, not the one being reached: entry 1 is the price from
// level 1 to 2. Each type has its own curve. A curve value of 15 with an amount of 1.5 makes 22.5,
// which is charged as 22.
std::int64_t HeroEquip::getUpLevelCost(int level) const {
  const Value& curve = _world.config().constant("Equip_CostBaseR" + std::to_string(getType()));
  return whole(atStep(curve, level ? level : _data.level).number() * _config["Cost"]["amount"].number(1));
}

// The constant holds the price for one slot, so a price of 20 for 3 slots is 60.
Amount HeroEquip::refineCost(std::string_view constant, std::size_t entry, int count) const {
  Amount cost = readFields<Amount>(_world.config().constant(constant).at(entry));
  cost.amount *= count;
  return cost;
}

// The lock factor multiplies the gold price, but getRefineLimitItemCost adds it to the cost. With
// a cost of 100, a lock factor of 2 and a type factor of 1.5, gold comes to 300 and items to 153.
// A lockCount of 1 reads the first factor.
Amount HeroEquip::getRefineLimitGoldCost(int lockCount) const {
  const Value& rule = _world.config().constant("HeroEquipRefine_UpLimit_GoldConsume");
  const double amount = rule["cost"].number() * atStep(rule["lockFactor"], lockCount).number() *
                        atStep(rule["equipTypeFactor"], getType()).number();
  return {rule["item"].text(), whole(amount)};
}

Amount HeroEquip::getRefineLimitItemCost(int lockCount) const {
  const Value& rule = _world.config().constant("HeroEquipRefine_UpLimit_ItemConsume");
  const double amount = (rule["cost"].number() + atStep(rule["lockFactor"], lockCount).number()) *
                        atStep(rule["equipTypeFactor"], getType()).number();
  return {rule["item"].text(), whole(amount)};
}

// Gives nullptr for an unknown id, so callers have to check. The slot still belongs to the piece.
EquipRefineSlot* HeroEquip::getRefineSlotById(std::string_view slotId) const {
  for (const auto& slot : _refineSlots)
    if (slot->getSlotId() == slotId) return slot.get();
  return nullptr;
}

// Takes the first locked slot in config order, so the config has to list slots by rising stars.
int HeroEquip::getNextRefineStar() const {
  for (const auto& slot : _refineSlots)
    if (!slot->isUnlocked()) return slot->getUnlockCondition()["star"].asInt();
  return 0;
}

std::string HeroEquip::getSlotSkillId() const {
  return atStep(_world.config().constant("Hero_SkillSlot")["EquipSkill"], getType()).text();
}

// The first awakening switches to the other pair of icons; further ones change nothing. getName
// picks its text the same way.
std::string HeroEquip::getIcon(bool large) const {
  return (_data.evolve >= 1 ? _config["AwakenEquipIcon"] : _config["EquipIcon"]).at(large ? 1 : 0).text();
}

std::string HeroEquip::getName() const { return getName(_world, _id, _data.evolve, _data.qualityId); }

std::string HeroEquip::getName(World& world, std::string_view equipId, int evolve, std::string_view qualityId) {
  const Value& names = world.config().row<"HeroEquipBase">(equipId)["EquipName"];
  const int step = stepOf(world, qualityId).qualityLevel;
  return world.strings().get(names.at(evolve >= 1 ? 1 : 0).text()) +
         (step ? "+" + std::to_string(step) : std::string());
}

std::string HeroEquip::getTypeName(World& world, std::string_view equipId) {
  const int type = world.config().row<"HeroEquipBase">(equipId)["Type"].asInt();
  return world.strings().get(atStep(world.config().constant("RelationEquipName"), type).text());
}

// Refined numbers aren't included; each slot gives its own through
// EquipRefineSlot::createEffectData.
std::vector<AttrEffect> HeroEquip::createEffectData() const {
  std::vector<AttrEffect> effects;
  for (const auto& [type, growth] : stepOf(_world, _data.qualityId).equipAttr.members())
    effects.push_back(AttrEffectFormula::createEffect(
        type, HeroEquipAttribute::getAttNumByIndex(_world, _id, _data.star, _data.level, _data.qualityId, type)));
  return effects;
}

std::vector<HeroEquipAttribute::Attr> HeroEquip::getBaseAttrList() const {
  return HeroEquipAttribute::getAttrList(_world, _id, _data.star, _data.level, _data.qualityId);
}

void HeroEquip::synchronize(const Value& equip) {
  fields::Reader reader{equip};
  _data.fields(reader);
  limitSteps({&_data.level, &_data.star, &_data.evolve});
  // Data for slots that this piece doesn't have is skipped.
  for (const auto& [slotId, data] : equip["equipRefineInfo"].members())
    if (EquipRefineSlot* slot = getRefineSlotById(slotId)) slot->synchronize(data);
  changed();
}

void HeroEquip::changed() const { _world.get<EffectManager>().clearAttrFlag(); }

// At level 0 the growth by level drops out, and without refined numbers the slots give nothing.
// changed runs before `look`, so that it sees the preview, and again after the old values are
// back. Whatever `look` does to the piece's level, stars, awakenings or quality is overwritten at
// the end.
void HeroEquip::setPreviewEquipBaseAttr(const std::function<void()>& look) {
  const Data before = _data;
  std::vector<RefineAttr> refined;
  // Awakenings stay, because their effects belong to the hero's relation and not to the piece.
  _data.level = _data.star = 0;
  startQuality();
  for (const auto& slot : _refineSlots) refined.push_back(slot->swapAttribute({}));
  changed();
  if (look) look();
  _data = before;
  // refined[i] came from slot i, so the list of slots must not change while `look` runs.
  for (std::size_t i = 0; i < refined.size(); ++i) _refineSlots[i]->swapAttribute(refined[i]);
  changed();
}

void HeroEquip::setPreviewEquipRefineAttr(const std::function<void()>& look) {
  std::vector<RefineAttr> refined;
  for (const auto& slot : _refineSlots) {
    RefineAttr taken = slot->getAttribute();
    // Only the number is replaced, and the saved raise of the limit stays: a number of 12 with a
    // raise of 5 and an unsaved 15 becomes 15 with 5. Slots without an unsaved number keep their
    // own.
    if (slot->getPreviewAttribute().present()) taken.num = slot->getPreviewAttribute().num;
    refined.push_back(slot->swapAttribute(taken));
  }
  changed();
  if (look) look();
  for (std::size_t i = 0; i < refined.size(); ++i) _refineSlots[i]->swapAttribute(refined[i]);
  changed();
}

}  // namespace qel
