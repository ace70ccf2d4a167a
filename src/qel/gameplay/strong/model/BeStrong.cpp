/*
 * Builds the advice groups from the config and measures how far the player's main team has grown.
 * beStrongGroups() makes a BeStrong for each row of the wanted type, and its constructor makes the
 * entries from the row's list. growthShare() compares the team with the usual value at the
 * player's level: kEstimates holds the measure for one hero, average() turns it into one number
 * for the team, and the table BeStrongerLevel supplies the usual value.
 */
#include "qel/gameplay/strong/model/BeStrong.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"

namespace qel {

// Keeps a pointer to the world, so the world must outlive the group. Entries are numbered from 1
// in the order of the list.
BeStrong::BeStrong(World& world, const std::string& id)
    : _world(&world), _config(world.config().requireRow<"BeStrongerMaster">(id)) {
  int order = 0;
  for (const Value& item : _config["List"].items()) _items.emplace_back(world, item.text(), ++order);
}

std::string BeStrong::getName() const { return _world->strings().get(_config["Name"].text()); }

std::vector<BeStrong> beStrongGroups(World& world, std::string_view type) {
  std::vector<BeStrong> groups;
  for (const std::string& id : world.config().getKeysOfTable("BeStrongerMaster"))
    if (world.config().row<"BeStrongerMaster">(id)["Type"].view() == type) groups.emplace_back(world, id);
  std::ranges::stable_sort(
      groups, [](const BeStrong& one, const BeStrong& other) { return one.getOrder() < other.getOrder(); });
  return groups;
}

namespace {

/// How many steps of quality lie below `quality`.
double qualitySteps(World& world, int quality) {
  const auto& steps = world.config().getKeysOfTable("HeroQualityUp");
  // Only rows strictly below count: with rows 1, 2 and 3, quality 3 gives 2. An id that isn't a
  // number counts as 0.
  return static_cast<double>(
      std::ranges::count_if(steps, [&](const std::string& id) { return parseNumber(id).value_or(0) < quality; }));
}

template <class Item, class Measure>
double average(const Item& items, Measure measure) {
  double sum = 0;
  int count = 0;
  for (const auto& item : items) sum += measure(item), ++count;
  // A hero without pieces, or a team without heroes, measures 0 instead of dividing by zero.
  return count > 0 ? sum / count : 0;
}

struct Estimate {
  std::string_view name;
  double (*measure)(World&, const Hero&);
};
// Each name must also be a column of BeStrongerLevel, because growthShare() reads the usual value
// under the same name.
constexpr Estimate kEstimates[] = {
    {"HeroLevel", [](World&, const Hero& hero) -> double { return hero.getLevel(); }},
    {"HeroQuality", [](World& world, const Hero& hero) { return qualitySteps(world, hero.getQuality()); }},
    {"HeroStar", [](World&, const Hero& hero) -> double { return hero.getStar(); }},
    {"HeroSkillLevel",
     [](World&, const Hero& hero) {
       return average(hero.getSkillList().getSkills(), [](const auto& skill) { return skill->getLevel(); });
     }},
    {"HeroEquipLevel",
     [](World&, const Hero& hero) {
       return average(hero.getEquips(), [](const auto& piece) { return piece->getLevel(); });
     }},
    {"HeroEquipQuality",
     [](World& world, const Hero& hero) {
       return average(hero.getEquips(), [&](const auto& piece) { return qualitySteps(world, piece->getQuality()); });
     }},
};

}  // namespace

double growthShare(World& world, std::string_view name) {
  const auto estimate =
      std::find_if(std::begin(kEstimates), std::end(kEstimates), [&](const Estimate& one) { return one.name == name; });
  if (estimate == std::end(kEstimates)) return 0;
  std::vector<const Hero*> team;
  for (const Team::Places& wave : world.get<TeamBook>().activeTeam(TeamType::kMain).getWaves())
    for (const auto& [place, id] : wave)
      if (const Hero* hero = world.get<HeroList>().getHeroById(id)) team.push_back(hero);
  const double now = average(team, [&](const Hero* hero) { return estimate->measure(world, *hero); });

  // Between two rows of the table, the usual value grows evenly.
  const double level = world.get<Player>().getLevel();
  // The rows must come in ascending order of Level, because the loop stops at the first one above
  // the player. With 20 at level 10 and 40 at level 20, level 15 gives 20 + 20 * 5 / 10 = 30.
  // Below the first row the value rises from 0 at level 0; past the last row it stays.
  double usual = 0, before = 0, beforeLevel = 0;
  for (const std::string& id : world.config().getKeysOfTable("BeStrongerLevel")) {
    const auto row = world.config().row<"BeStrongerLevel">(id);
    const double at = row["Level"].number(), value = row.record()[name].number();
    usual = at <= level ? value : before + (value - before) * (level - beforeLevel) / (at - beforeLevel);
    if (at > level) break;
    before = value;
    beforeLevel = at;
  }
  // Not capped: a team above the usual value gets more than 1. Without a usual value the team
  // counts as just on par.
  return usual > 0 ? now / usual : 1;
}

}  // namespace qel
