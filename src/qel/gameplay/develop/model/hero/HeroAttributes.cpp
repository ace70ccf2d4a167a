/*
 * Adds up what a hero's own parts, the player-wide effects and the other heroes give, and turns it
 * into attributes and combat per environment. A request runs through result: sources collects the
 * hero's own effects once, collectShared gathers those that reach several heroes, then the sums go
 * into the formulas. Results are cached by hero id and environment. Each entry point compares the
 * EffectManager's version first, and a new version drops the whole cache.
 */
#include "qel/gameplay/develop/model/hero/HeroAttributes.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/effect/EffectManager.h"
#include "qel/gameplay/develop/model/effect/EffectSources.h"
#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/hero/InnerAttr.h"
#include "qel/gameplay/develop/model/hero/Relation.h"
#include "qel/gameplay/develop/model/potential/HeroPotential.h"
#include "qel/gameplay/develop/model/sect/SectList.h"
#include "qel/gameplay/develop/model/signet/SignetList.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"

namespace qel {
namespace {

constexpr double kGrowthPerStar = 0.05;
constexpr std::string_view kBaseTypes[] = {HeroAttributeType::kAttack, HeroAttributeType::kDefense,
                                           HeroAttributeType::kHp};

bool isBase(std::string_view type) {
  return std::find(std::begin(kBaseTypes), std::end(kBaseTypes), type) != std::end(kBaseTypes);
}

// Takes its list by value: a temporary is moved through, while a list that lives elsewhere, such
// as a group's, is copied and stays intact.
void append(std::vector<AttrEffect>& to, std::vector<AttrEffect> more) {
  to.insert(to.end(), std::make_move_iterator(more.begin()), std::make_move_iterator(more.end()));
}

/// Appends the attributes of ADDATTR effects, which only name a row of "SkillAttrEffect".
void appendNamed(std::vector<AttrEffect>& to, ConfigReader& config, const std::vector<SpecialEffect>& specials) {
  for (const SpecialEffect& effect : specials)
    if (effect.effectType == SpecialEffectType::kAddAttr)
      append(to, AttrEffectFormula::createAttEffect(config, {effect.parameter["attrEffect"].text(), 1}));
}

}  // namespace

HeroAttributes::HeroAttributes(World& world) : _world(world) { makeEffectSources(world); }

// Everything goes at once, because one hero's effects can reach others. References into the cache,
// including those to results, are invalid after this has cleared it.
void HeroAttributes::clearOutdated() {
  const std::uint64_t version = _world.get<EffectManager>().version();
  if (version == _version) return;
  _version = version;
  _heroes.clear();
  _sharedReady = false;
}

HeroAttributes::Sources& HeroAttributes::sources(const Hero& hero) {
  clearOutdated();
  const auto known = _heroes.find(hero.getId());
  if (known != _heroes.end()) return known->second;
  // Stored before it is filled, because skills ask for the hero's special effects meanwhile.
  Sources& made = _heroes[hero.getId()];
  // A nested request for the same hero during this call finds the entry and returns it as far as
  // it is filled, so it doesn't start collecting again without end.
  collect(hero, made);
  return made;
}

void HeroAttributes::collect(const Hero& hero, Sources& to) {
  ConfigReader& config = _world.config();
  const auto addSpecial = [&](const std::string& effectId, int level) {
    for (SpecialEffect& effect : SpecialEffectFormula::createEffect(config, {effectId, level}, hero.getId())) {
      // The flags are read before the effect is moved into the list below; in the other order its
      // parameters might already be gone.
      if (effect.effectType == SpecialEffectType::kAddFlags)
        for (const Value& flag : effect.parameter["flags"].items()) to.addedFlags.insert(flag.text());
      to.specials.push_back(std::move(effect));
    }
  };
  const auto addSkill = [&](const SkillPrototype& skill, int level) {
    for (const std::string& id : skill.getAttrEffectIds(level))
      append(to.attributes, AttrEffectFormula::createAttEffect(config, {id, level}));
  };

  // Effects that replace skills come first, because the skills below ask for them.
  for (const auto& relation : hero.getRelationList())
    for (int level = 1; level <= relation->getLevel(); ++level) addSpecial(relation->getEffectIdByLevel(level), 1);
  for (const auto& potential : hero.getPotentialList())
    if (potential->getSkillStatus() == PotentialSkillStatus::kSkillActive && !potential->getBreakSkill().empty())
      for (const std::string& id :
           _world.get<PrototypeFactory>().getSkillPrototype(potential->getBreakSkill()).getSpecialEffectIds())
        addSpecial(id, 1);
  // Skills at level 0 aren't learned and give nothing, neither here nor among the attributes
  // below.
  for (const auto& skill : hero.getSkillList().getSkills())
    if (skill->getLevel() > 0)
      for (const std::string& id : skill->getSkillPrototype().getSpecialEffectIds()) addSpecial(id, skill->getLevel());

  for (const auto& equip : hero.getEquips()) append(to.attributes, equip->createEffectData());
  for (const auto& equip : hero.getEquips())
    for (const auto& slot : equip->getRefineSlotList()) append(to.attributes, slot->createEffectData());
  for (const auto& skill : hero.getSkillList().getSkills())
    if (skill->getLevel() > 0) addSkill(skill->getSkillPrototype(), skill->getLevel());
  for (const auto& slot : hero.getSoulSlotArray())
    if (const HeroSoulItem* soul = _world.get<HeroSoulBag>().getSoulById(slot->getSoulId()))
      addSkill(soul->getSkill(), soul->getAttrLevel());
  // Must follow the collecting of all special effects above, because it reads the finished list.
  appendNamed(to.attributes, config, to.specials);
  append(to.attributes, hero.getInnerAttr().createEffectData());
  for (const auto& potential : hero.getPotentialList()) {
    auto& prototypes = _world.get<PrototypeFactory>();
    // The two skills of a potential are independent: the level-up skill counts with the
    // potential's level, the break skill at level 1 once it is active.
    if (potential->getLv() > 0)
      addSkill(prototypes.getSkillPrototype(potential->getLevelUpSkill()), potential->getLv());
    if (potential->getSkillStatus() == PotentialSkillStatus::kSkillActive && !potential->getBreakSkill().empty())
      addSkill(prototypes.getSkillPrototype(potential->getBreakSkill()), 1);
  }
}

void HeroAttributes::collectShared() {
  clearOutdated();
  if (_sharedReady) return;
  _shared.clear();
  _allSpecials.clear();
  for (const auto& [source, group] : _world.get<EffectManager>().groups()) {
    append(_shared, group.attributes);
    appendNamed(_shared, _world.config(), group.specials);
    _allSpecials.insert(_allSpecials.end(), group.specials.begin(), group.specials.end());
  }
  for (const auto& [id, hero] : _world.get<HeroList>().getHeros()) {
    // The lookup goes by id. If a copy of this hero was collected first, as in a preview, its
    // effects are used here in place of the listed hero's.
    const Sources& own = sources(*hero);
    for (const AttrEffect& effect : own.attributes)
      if (effect.target != "SELF") _shared.push_back(effect);
    _allSpecials.insert(_allSpecials.end(), own.specials.begin(), own.specials.end());
  }
  // Set at the end, when both lists are complete; until the version changes, later calls return
  // early.
  _sharedReady = true;
}

/// In shared effects "SELF" means the player, and so all heroes.
bool HeroAttributes::fits(const Hero& hero, std::string_view target) {
  if (target == "SELF" || target == "ALL") return true;
  return hero.getHeroPrototype().getFlagMap().contains(target) || addedFlags(hero).contains(target);
}

// Growth is (base + factor * level) * (1 + 0.05 * star): with base 100, factor 10, level 20 and
// star 4 it is 300 * 1.2 = 360. The type's ratio scales that, and the fixed numbers are added. The
// looked-up numbers are dereferenced unchecked, so the type must have them; result passes just the
// three base types.
double HeroAttributes::ownValue(const Hero& hero, std::string_view attrType) {
  const HeroPrototype& prototype = hero.getHeroPrototype();
  const auto grade = _world.config().row<"HeroQualityGrade">(std::to_string(hero.getQuality()));
  const double growth = (grade["QualityBaseValue"].number() + grade["QualityFactor"].number() * hero.getLevel()) *
                        (1 + kGrowthPerStar * hero.getStar());
  double value = prototype.getBasicAttrNumByType(attrType) + *prototype.getBaseNumByType(attrType) +
                 *prototype.getBaseRatioByType(attrType) * growth;
  for (const SpecialEffect& effect : allSpecials()) {
    if (effect.effectType != SpecialEffectType::kAddBaseAttr || effect.parameter["attrType"].view() != attrType)
      continue;
    const Value &targets = effect.parameter["target"], &numbers = effect.parameter["numbers"];
    // Targets and numbers run in parallel: with targets H001 and H002 and numbers 50 and 80, H002
    // gains 80. Without a list of numbers each target gets the effect's single number.
    for (std::size_t i = 0; i < targets.size(); ++i)
      if (targets.at(i).view() == hero.getId()) value += numbers.isNull() ? effect.number : numbers.at(i).number();
  }
  return value;
}

const HeroAttributes::Result& HeroAttributes::result(const Hero& hero, std::string_view environment) {
  const auto known = sources(hero).results.find(environment);
  if (known != sources(hero).results.end()) return known->second;

  struct Elements {
    double of[6] = {};
    // The letters 'a' to 'f' map to indexes 0 to 5, without a check, so config rows must not use
    // another letter.
    double& operator[](char element) { return of[element - 'a']; }
  };
  std::map<std::string, Elements, std::less<>> sums;
  const auto add = [&](const AttrEffect& effect) {
    if (effect.effectEvn == "ALL" || effect.effectEvn == environment)
      sums[effect.attrType][effect.elementType] += effect.attrNum;
  };
  // Own effects with another target are left out here, as they come back through the shared list
  // and would otherwise count twice.
  for (const AttrEffect& effect : sources(hero).attributes)
    if (effect.target == "SELF") add(effect);
  collectShared();
  for (const AttrEffect& effect : _shared)
    if (fits(hero, effect.target)) add(effect);

  Result result;
  double gainedRates = 0;
  for (std::string_view type : kBaseTypes) {
    Elements& sum = sums[std::string(type)];
    // With an own value of 1000, c = 200, b = 0.1, d = 0.15 and f = 30 this is 1200 * 1.25 + 30 =
    // 1530. The rates b and d are added together before they multiply, and f isn't scaled by them.
    result.numbers.edit(type) = floorFixed((ownValue(hero, type) + sum['c']) * (1 + sum['b'] + sum['d']) + sum['f']);
  }
  // Inborn numbers are assigned first, since the loop below adds to them; swapped, they would
  // overwrite the effects.
  for (const auto& [type, number] : hero.getHeroPrototype().getBasicAttrs())
    if (!isBase(type)) result.numbers.edit(type) = number;
  for (auto& [type, sum] : sums)
    if (!isBase(type)) {
      result.numbers.edit(type) += sum['a'] + sum['b'];
      // Only rates gained through effects raise combat this way; inborn ones from the prototype
      // aren't part of the sum.
      if (HeroAttrTypeConfig::isAttrPercentageType(type)) gainedRates += sum['a'] + sum['b'];
    }
  // Attack 1000, defense 300 and HP 20000 give 400 + 300 + 1000 = 1700. With a skill factor of 0.2
  // and gained rates of 0.1, combat is 1700 * 1.25 = 2125.
  const double strength = 0.4 * result.numbers[HeroAttributeType::kAttack] +
                          result.numbers[HeroAttributeType::kDefense] + result.numbers[HeroAttributeType::kHp] / 20;
  result.combat = floorFixed(strength * (1 + hero.getSkillList().getSkillFactor() + gainedRates / 2));
  // The entry is looked up anew, because a reference taken at the top would dangle if the cache
  // had been cleared in between.
  return sources(hero).results.emplace(environment, std::move(result)).first->second;
}

}  // namespace qel
