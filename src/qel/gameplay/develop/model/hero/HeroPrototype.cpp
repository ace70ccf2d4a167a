/*
 * Turns a hero's "HeroBase" row and its battle model into lookups for attributes, restraints,
 * skills, flags and souls. The constructor fills them once, and the getters answer from them or
 * straight from the row. Nothing here depends on the player's progress; star and quality come in
 * as arguments.
 */
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"

#include <algorithm>
#include <stdexcept>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/skill/SkillSlots.h"

namespace qel {
namespace {

constexpr std::pair<std::string_view, const char*> kBasicFields[] = {
    {HeroAttributeType::kAttack, "DefaultAttack"},  {HeroAttributeType::kDefense, "DefaultDefence"},
    {HeroAttributeType::kHp, "DefaultHp"},          {HeroAttributeType::kCritRate, "CritRate"},
    {HeroAttributeType::kUncritRate, "UncritRate"}, {HeroAttributeType::kCritStrg, "CritStrg"},
    {HeroAttributeType::kBlockRate, "BlockRate"},   {HeroAttributeType::kUnblockRate, "UnblockRate"},
    {HeroAttributeType::kBlockStrg, "BlockStrg"},   {HeroAttributeType::kHurtRate, "HurtRate"},
    {HeroAttributeType::kUnhurtRate, "UnhurtRate"}, {HeroAttributeType::kAbsorption, "Absorption"},
    {HeroAttributeType::kReflection, "Reflection"}, {HeroAttributeType::kCureRate, "CureRate"},
    {HeroAttributeType::kCtrlRate, "Control"},      {HeroAttributeType::kUnctrlRate, "ControlDefence"},
};

// Each key of RestrainAttr with the ending that readAttributes puts behind the target's name.
constexpr std::pair<std::string_view, std::string_view> kRestraints[] = {
    {"co_atkrate", "ATKRATE"},       {"co_blockrate", "BLOCKRATE"},   {"co_critrate", "CRITRATE"},
    {"co_defrate", "DEFRATE"},       {"co_hurtrate", "HURTRATE"},     {"co_unblockrate", "UNBLOCKRATE"},
    {"co_uncritrate", "UNCRITRATE"}, {"co_unhurtrate", "UNHURTRATE"},
};

bool lists(const Value& list, std::string_view text) {
  for (const Value& one : list.items())
    if (one.view() == text) return true;
  return false;
}

}  // namespace

const RowKind HeroBaseRow::kTable = readRows<HeroBaseRow>("HeroBase");

// Members are initialised in the order of their declaration, not of this list. _reader and _id
// have to come before _config, _config before _modelConfig, and that before _modelId, since each
// is read by the next.
HeroPrototype::HeroPrototype(World& world, std::string id)
    : _reader(world.config()),
      _id(std::move(id)),
      _config(_reader.requireRow<"HeroBase">(_id)),
      _modelConfig(_reader.requireRow<"BattleModel">(_config["BattleModel"].text())),
      _modelId(_modelConfig["Id"].text()) {
  readAttributes();
  readSkills();
  readFlags();
  readSouls();
}

void HeroPrototype::readAttributes() {
  // Only columns present in the row are written; the other attributes keep the value they start
  // with.
  for (const auto& [type, field] : kBasicFields)
    if (_config.record().has(field)) _basicAttrs.edit(type) = _config.record()[field].number();
  for (const auto& [name, targets] : _config["RestrainAttr"].members()) {
    const auto known = std::find_if(std::begin(kRestraints), std::end(kRestraints),
                                    [name = name](const auto& one) { return one.first == name; });
    // An unknown key stops the hero from being built, so that a mistake in the config doesn't just
    // drop a restraint.
    if (known == std::end(kRestraints)) throw std::runtime_error(_id + ": unknown restraint " + std::string(name));
    // The key is the target with the ending attached: {co_atkrate: {T: 0.1}} is stored as 0.1
    // under "TATKRATE".
    for (const auto& [target, number] : targets.members())
      _restrain[std::string(target) + std::string(known->second)] = number.number();
  }
}

// An empty result means that the attribute has no base column, which differs from a base of 0.
std::optional<double> HeroPrototype::getBaseNumByType(std::string_view attrType) const {
  if (attrType == HeroAttributeType::kAttack) return _config["BaseAttack"].number();
  if (attrType == HeroAttributeType::kDefense) return _config["BaseDefence"].number();
  if (attrType == HeroAttributeType::kHp) return _config["BaseHp"].number();
  return {};
}

std::optional<double> HeroPrototype::getBaseRatioByType(std::string_view attrType) const {
  if (attrType == HeroAttributeType::kAttack) return _config["AttackFactor"].number();
  if (attrType == HeroAttributeType::kDefense) return _config["DefenceFactor"].number();
  if (attrType == HeroAttributeType::kHp) return _config["HpFactor"].number();
  return {};
}

void HeroPrototype::readSkills() {
  const SkillSlots slots(_reader);
  // The slot kind is also the name of the column. The skill at position i goes to slot i of that
  // kind, so both lists must keep the same order; an empty entry leaves its slot without a skill
  // but still takes up the position.
  for (std::string_view kind : {SkillSlotType::kSkill, SkillSlotType::kPassive}) {
    const std::vector<std::string> ids = slots.ofKind(kind);
    for (std::size_t i = 0; i < ids.size(); ++i)
      if (const std::string skill = _config.record()[kind].at(i).text(); !skill.empty()) _initSkills[ids[i]] = skill;
  }
}

std::string HeroPrototype::getInitSkillIdBySlot(std::string_view slotId) const {
  const auto found = _initSkills.find(slotId);
  return found == _initSkills.end() ? std::string() : found->second;
}

std::optional<int> HeroPrototype::getStarByslotSkillId(std::string_view slotId) const {
  const Value& star = _config["SkillUnlockStar"][slotId];
  return star.isNull() ? std::optional<int>() : star.asInt();
}

// When several slots open at the same star, the one with the halo skill wins, otherwise the first
// listed. If slots A and B both open at star 3 and B holds the halo skill, the answer is B. The
// result is empty if no slot opens at this star. It needs the skills that readSkills has stored.
std::string HeroPrototype::getSlotIdByUnLockSkill(int star) const {
  const std::string halo = _config["HaloSkill"].text();
  std::string first;
  for (const auto& [slot, opens] : _config["SkillUnlockStar"].members()) {
    if (opens.integer() != star) continue;
    if (!halo.empty() && getInitSkillIdBySlot(slot) == halo) return std::string(slot);
    if (first.empty()) first = slot;
  }
  return first;
}

// Rows are named by hero and star, such as H001_ST3.
RowOf<"HeroStarBase"> HeroPrototype::starRow(int star) const {
  return _reader.row<"HeroStarBase">(_id + "_ST" + std::to_string(star));
}

void HeroPrototype::readFlags() {
  const Value& sects = _reader.constant("Hero_SetShow");
  const Value& heritage = _reader.constant("HeritageSkill_AllTag");
  // A flag can be in both lists or in neither; the sect and heritage flags keep the order of the
  // row.
  for (const Value& flag : _config["Flags"].items()) {
    _flags.insert(flag.text());
    if (lists(sects, flag.view())) _sectFlags.push_back(flag.text());
    if (lists(heritage, flag.view())) _heritageFlags.push_back(flag.text());
  }
}

bool HeroPrototype::hasHeritageFlag(std::string_view flag) const {
  return std::ranges::find(_heritageFlags, flag) != _heritageFlags.end();
}

void HeroPrototype::readSouls() {
  for (const Value& slot : _config["Soul"].items()) {
    const auto row = _reader.row<"HeroSoulSlot">(slot.text());
    // The number counts only slots with a fixed soul, from 1: if the first and third of three
    // slots have one, their souls get 1 and 2.
    if (const std::string soul = row["FixedSoul"].text(); !soul.empty())
      _ownSouls.push_back({soul, slot.text(), static_cast<int>(_ownSouls.size()) + 1});
    _unlockSouls.push_back({row["Quality"].asInt(), slot.text()});
  }
  // The highest quality comes first. The sort is stable, so slots of equal quality stay in the
  // order of the row, and getSoulSlotIdByQuality returns them that way.
  std::ranges::stable_sort(_unlockSouls, [](const auto& a, const auto& b) { return a.quality > b.quality; });
}

std::vector<std::string> HeroPrototype::getSoulSlotIdByQuality(int quality) const {
  std::vector<std::string> slots;
  for (const UnlockSoul& soul : _unlockSouls)
    if (soul.quality == quality) slots.push_back(soul.slotId);
  return slots;
}

}  // namespace qel
