/*
 * Turns the player's heroes and teams into the nested records that a battle takes.
 * battlePlayerData lines up each wave and the support, calls fighterRecord for each owned hero in
 * place, and adds the hall skills. fighterRecord in turn gathers attributes, flags, potentials
 * and, through skillsOf, the skills. The environment is passed down the whole way, because
 * attributes and combat depend on it.
 */
#include "qel/gameplay/develop/model/Fighter.h"

#include <algorithm>

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/effect/ConsumeSystem.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"
#include "qel/gameplay/develop/model/hero/HeroAttributes.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/potential/HeroPotential.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/develop/model/skill/SkillSlots.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"
#include "qel/gameplay/develop/model/team/Team.h"

namespace qel {
namespace {

Value skillAt(const std::string& id, int level) { return Value::map({{"id", id}, {"level", level}}); }

// Sorts the hero's own skills by slot kind, then adds the passives that come from souls, special
// effects and the hero's row.
Value skillsOf(World& world, const Hero& hero) {
  Value cards = Value::list(), passives = Value::list(), skills = Value::map();
  // Remembered for the debut skill below, which has no level of its own; stays 1 if the hero has
  // no unique skill.
  int uniqueLevel = 1;
  for (const auto& skill : hero.getSkillList().getSkills()) {
    const Value record = skillAt(skill->getSkillId(), skill->getLevel());
    const std::string& kind = skill->getSlotType();
    if (kind == SkillSlotType::kNormal) skills.set("regular", record);
    if (kind == SkillSlotType::kUnique) skills.set("unique", record), uniqueLevel = skill->getLevel();
    if (kind == SkillSlotType::kSkill) cards.push(record);
    // A passive skill gives nothing at level 0. Cards, the unique and the regular skill have a simpler form then.
    const bool passive =
        kind == SkillSlotType::kPassive || kind == SkillSlotType::kStarSkill || kind == SkillSlotType::kSoul;
    if (passive && skill->getLevel() > 0) passives.push(record);
  }
  // Slots without a soul give null and are skipped. A soul's skill takes the soul's attribute
  // level as its level.
  for (const auto& slot : hero.getSoulSlotArray())
    if (const HeroSoulItem* soul = world.get<HeroSoulBag>().getSoulById(slot->getSoulId()))
      passives.push(skillAt(soul->getConfig()["SoulSkill"].text(), soul->getAttrLevel()));
  for (const SpecialEffect& effect : world.get<HeroAttributes>().specials(hero))
    if (effect.effectType == SpecialEffectType::kAddSkill) passives.push(skillAt(effect.parameter["skill"].text(), 1));
  if (const std::string banter = hero.getConfig()["Banter"].text(); !banter.empty()) passives.push(skillAt(banter, 1));
  skills.set("cards", cards);
  skills.set("passives", passives);
  // The hero may have another skill in place of the configured debut. Either is sent at the level
  // of the unique skill: with the unique at 7, the debut is 7 too.
  if (const std::string debut = hero.getConfig()["DebutSkill"].text(); !debut.empty())
    skills.set("debut", skillAt(hero.skillInPlaceOf(debut), uniqueLevel));
  return skills;
}

/// "SKILLHURT_CARD1" counts for one kind of skill only and is written as {skillhurt: {card1: 0.1}}.
void setAttribute(Value& record, const std::string& type, double number) {
  const std::string key = inSmallLetters(type);
  // Only the first underscore splits: "A_B_C" becomes {a: {b_c: number}}. A type without one is
  // written directly under its small-letter name.
  const std::size_t kind = key.find('_');
  if (kind == std::string::npos)
    record.set(key, number);
  else
    record.edit(key.substr(0, kind)).set(key.substr(kind + 1), number);
}

}  // namespace

Value hallSkills(World& world, const std::vector<std::string>& heroes) {
  Value skills = Value::list();
  // Halls at level 0 give nothing, and a hall counts once however many of the heroes it helps.
  for (const auto& hall : world.get<HeritageHallList>().getHalls())
    if (const HeritageHallSkill& skill = hall->getSkill(); skill.getLevel() > 0 && skill.helpsAnyOf(heroes))
      skills.push(skillAt(skill.getSkillId(), skill.getLevel()));
  return skills;
}

Value fighterRecord(World& world, const Hero& hero, std::string_view environment) {
  const HeroPrototype& prototype = hero.getHeroPrototype();
  const auto config = hero.getConfig();
  // Read once for both hp and hpMax, so a fighter enters the battle at full health.
  const double health = hero.getAttr(HeroAttributeType::kHp, environment);
  Value record = Value::map({{"id", hero.getId()},
                             {"name", config["Name"].text()},
                             {"model", hero.getModelId()},
                             {"level", hero.getLevel()},
                             {"star", hero.getStar()},
                             {"quality", hero.getQuality()},
                             {"rarity", hero.getRareity()},
                             {"sect", hero.getSectType()},
                             {"trait", hero.getType()},
                             {"gender", config["Sex"].integer()},
                             {"combat", hero.getCombat(environment)},
                             {"hp", health},
                             {"hpMax", health},
                             {"atkrate", 1},
                             {"defrate", 1},
                             {"unDeadRate", 0}});
  // UNDEADRATE replaces the 0 set above and needs its own branch, since setAttribute would write
  // it as "undeadrate". Health is left out because hp is already there.
  for (const auto& [type, number] : hero.getAttributes(environment))
    if (type == "UNDEADRATE")
      record.set("unDeadRate", number);
    else if (type != HeroAttributeType::kHp)
      setAttribute(record, type, number);
  for (const auto& [restraint, targets] : config["RestrainAttr"].members()) record.set(restraint, targets);

  // A copy, so that the flags added for this hero do not get into the prototype, which is not this
  // hero's alone.
  HeroAttributes::Flags flags = prototype.getFlagMap();
  const HeroAttributes::Flags& added = world.get<HeroAttributes>().addedFlags(hero);
  flags.insert(added.begin(), added.end());
  Value tags = Value::list();
  for (const std::string& flag : flags) tags.push(flag);
  // Holds one entry per potential in list order, 1 if its skill is active and 0 otherwise: active,
  // inactive, active gives [1, 0, 1].
  Value breaks = Value::list();
  for (const auto& potential : hero.getPotentialList())
    breaks.push(potential->getSkillStatus() == PotentialSkillStatus::kSkillActive ? 1 : 0);
  record.set("tags", tags);
  record.set("potentialBreaks", breaks);
  record.set("rageRules", config["RageRules"]);
  record.set("combohurts", Value::map({{"fly", 0.1}, {"tumble", 0.1}, {"crick", 0.1}}));
  record.set("skills", skillsOf(world, hero));
  record.set("heroShowInfo", Value::list({hero.getId(), std::to_string(hero.getLevel()), std::to_string(hero.getStar()),
                                          std::to_string(hero.getQuality())}));
  return record;
}

Value battlePlayerData(World& world, const Team& team, std::string_view environment) {
  auto& heroes = world.get<HeroList>();
  const Player& player = world.get<Player>();
  double combat = 0;
  // Besides building the formation, each call adds the heroes' combat to the shared sum. Calling
  // it twice for the same places would count them twice.
  const auto lineUp = [&](const Team::Places& places) {
    Value formation = Value::list();
    for (const auto& [position, id] : places) {
      Hero* hero = heroes.getHeroById(id);
      if (!hero) continue;
      // Combat and record are both taken inside the callback, while the hero is previewed at this
      // position, so that effects tied to a place can count. Moving either outside would lose the
      // position.
      hero->setPreviewBattlePos(position, [&, position = position] {
        combat += hero->getCombat(environment);
        formation.push(Value::map({{"pos", position}, {"fighter", fighterRecord(world, *hero, environment)}}));
      });
    }
    return formation;
  };
  Value waves = Value::list();
  for (const Team::Places& wave : team.getWaves()) waves.push(Value::map({{"formation", lineUp(wave)}}));
  // Has to run before the final record is built, as it still adds to combat: waves of 1000 and
  // 2000 with a substitute of 500 give 3500.
  const Value substitutes = lineUp(team.getSupport());
  // Only heroes in waves count for hall skills; substitutes add to combat but bring no hall skill.
  std::vector<std::string> inWaves;
  for (const Team::Places& wave : team.getWaves())
    for (const auto& [position, id] : wave) inWaves.push_back(id);
  // The same base energy goes into playerAttrs and energyInfo, so the two cannot differ.
  const double energy = ConsumeSystem(world).getBasePower(0, environment);
  return Value::map(
      {{"rid", player.getRid()},
       {"nickname", player.getNickName()},
       {"avatar", player.getHeadId()},
       {"level", player.getLevel()},
       {"combat", combat},
       {"playerAttrs", Value::map({{"speed", 0}, {"dieRecover", 0}, {"base", energy}, {"killRecover", 0}})},
       {"energyInfo", Value::map({{"base", energy}})},
       {"autoCombo", world.config().constant("Battle_AutoCombo")},
       {"prof", Value::map({{"name", player.getNickName()}, {"head", player.getHeadId()}})},
       {"waves", waves},
       {"substitutes", substitutes},
       {"skills", hallSkills(world, inWaves)}});
}

}  // namespace qel
