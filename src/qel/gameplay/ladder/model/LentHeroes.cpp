/*
 * Turns config rows of lent heroes into sorted lists, a substitute choice and complete battle
 * data. side() goes through the cells of a formation and calls fighter() for each hero, which
 * reads one row and builds its skills with skillAt() and skillsAt(). sortedForTeam() and choose()
 * share roleOrder(), so both agree on who is a tank. Nothing is kept between calls: results depend
 * on the config and the arguments.
 */
#include "qel/gameplay/ladder/model/LentHeroes.h"

#include <algorithm>
#include <tuple>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/RateFields.h"

namespace qel {

namespace {

constexpr int kTanksFirst = 2;

// Lower numbers come first. A type other than TANK and DPS falls into the last group. choose()
// relies on 0 meaning a tank.
int roleOrder(RowOf<"RTPKHeroBase"> hero) {
  const std::string_view type = hero["Type"].view();
  return type == "TANK" ? 0 : type == "DPS" ? 1 : 2;
}

Value skillAt(const Value& id, const Value& level) { return Value::map({{"id", id}, {"level", level.integer(1)}}); }

// Pairs ids and levels by position: ids [a, b] with levels [3, 5] give a at 3 and b at 5. The ids
// set the length, and surplus levels are ignored.
Value skillsAt(const Value& ids, const Value& levels) {
  Value skills = Value::list();
  for (std::size_t i = 0; i < ids.size(); ++i) skills.push(skillAt(ids.at(i), levels.at(i)));
  return skills;
}

}  // namespace

const std::vector<std::string>& LentHeroes::all() const { return _world.config().getKeysOfTable("RTPKHeroBase"); }

RowOf<"RTPKHeroBase"> LentHeroes::row(std::string_view id) const { return _world.config().row<"RTPKHeroBase">(id); }

std::string LentHeroes::nameOf(std::string_view id) const { return _world.strings().get(row(id)["HeroName"].view()); }

std::vector<std::string> LentHeroes::sortedForTeam(std::vector<std::string> heroes) const {
  const auto order = [&](const std::string& id) {
    // The minus sign puts the strongest first within a role. A tank of 900 gives (0, -900) and so
    // precedes a damage dealer of 1200 with (1, -1200). The id settles ties, which makes the
    // result independent of the order of the input.
    return std::tuple(roleOrder(row(id)), -row(id)["BattleValue"].number(), id);
  };
  std::ranges::sort(heroes, [&](const auto& a, const auto& b) { return order(a) < order(b); });
  return heroes;
}

std::vector<std::string> LentHeroes::sortedForBench(std::vector<std::string> heroes) const {
  const auto order = [&](const std::string& id) { return std::pair(-row(id)["BattleValue"].number(), id); };
  std::ranges::sort(heroes, [&](const auto& a, const auto& b) { return order(a) < order(b); });
  return heroes;
}

std::string LentHeroes::choose(const std::vector<std::string>& chosen, const std::vector<std::string>& free,
                               int random) const {
  const auto isGuard = [&](const std::string& id) { return roleOrder(row(id)) == 0; };
  std::vector<std::string> among = free;
  // Below two tanks, only tanks stay in the draw. If none is free, the full list is used again, so
  // a lack of tanks doesn't block the choice.
  if (std::ranges::count_if(chosen, isGuard) < kTanksFirst) {
    std::erase_if(among, [&](const std::string& id) { return !isGuard(id); });
    if (among.empty()) among = free;
  }
  // The test for an empty list also prevents a remainder by zero; the result is then an empty
  // string. With 3 candidates, random 7 takes index 7 % 3 = 1, the second.
  return among.empty() ? std::string() : among[static_cast<std::size_t>(random) % among.size()];
}

Value LentHeroes::fighter(std::string_view id, const Value& strategy) const {
  const auto hero = row(id);
  // The fighter carries the id from HeroBase, not the id of the lent row. hp and hpMax read the
  // same column, so he begins with full health.
  Value fighter = Value::map({{"id", hero["HeroBase"]},
                              {"name", hero["HeroName"]},
                              {"model", hero["BattleModel"]},
                              {"level", hero["Level"]},
                              {"star", hero["Star"]},
                              {"quality", hero["Quality"]},
                              {"rarity", hero["Rarity"]},
                              {"sect", hero["SectType"]},
                              {"trait", hero["Type"]},
                              {"gender", hero["Sex"]},
                              {"combat", hero["BattleValue"]},
                              {"hp", hero["BaseHp"]},
                              {"hpMax", hero["BaseHp"]},
                              {"atk", hero["BaseAttack"]},
                              {"def", hero["BaseDefence"]},
                              {"rp", hero["RageBase"]},
                              {"unDeadRate", hero["UndeadRate"]},
                              {"breakEnergy", hero["BreakEnergy"]},
                              {"rageRules", hero["RageRules"]},
                              {"skillhurt", hero["SkillHurt"]},
                              {"skillunhurt", hero["SkillUnhurt"]},
                              {"tags", hero["Flags"]},
                              {"aiComboChance", strategy["aiComboChance"]}});
  for (const auto& [name, field] : kRateFields) fighter.set(name, hero.record()[field]);
  Value skills = Value::map({{"cards", skillsAt(hero["Skill"], hero["SkillLevel"])},
                             {"unique", skillAt(hero["UniqueSkill"], hero["UniqueSkillLevel"])},
                             {"regular", skillAt(hero["NormalSkill"], hero["NormalSkillLevel"])},
                             {"passives", skillsAt(hero["Soul"], hero["SoulLevel"])}});
  // The key is left out when the row names no debut skill.
  if (!hero["DebutSkill"].text().empty()) skills.set("debut", skillAt(hero["DebutSkill"], hero["DebutSkilLevel"]));
  fighter.set("skills", skills);
  return fighter;
}

Value LentHeroes::side(const Value& player, const Value& waves, const Value& strategy, double energy) const {
  Value formation = Value::list();
  double combat = 0;
  // The key is the cell and the value is the hero: {"3": x} puts x at pos 3. combat sums up
  // BattleValue over the same heroes.
  for (const auto& [cell, id] : waves.members()) {
    formation.push(Value::map({{"pos", Value(cell).integer()}, {"fighter", fighter(id.view(), strategy)}}));
    combat += row(id.view())["BattleValue"].number();
  }
  // The whole team stands in a single wave. Of the playerAttrs only base gets a value, the energy.
  return Value::map(
      {{"rid", player["rid"]},
       {"nickname", player["nickname"]},
       {"avatar", player["headImg"]},
       {"level", player["level"]},
       {"combat", combat},
       {"playerAttrs", Value::map({{"speed", 0}, {"dieRecover", 0}, {"base", energy}, {"killRecover", 0}})},
       {"prof", Value::map({{"name", player["nickname"]}, {"head", player["headImg"]}})},
       {"waves", Value::list({Value::map({{"formation", formation}})})},
       {"substitutes", Value::list()}});
}

}  // namespace qel
