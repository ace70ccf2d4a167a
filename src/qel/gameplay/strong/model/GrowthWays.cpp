#include "qel/gameplay/strong/model/GrowthWays.h"

#include <algorithm>
#include <functional>
#include <map>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/Trial.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/EquipStepRow.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

namespace {

using namespace protocol::develop;
using Kind = GrowthWay::Kind;

/// Buys one step for a hero; false when the player can't pay for any.
using Buy = std::function<bool(Trial&, const Hero&)>;

using Changes = std::vector<std::pair<std::string, Value>>;

/// Buys one step for each hero in turn, until the player can't pay for any more. Heroes who are missing in the trial's
/// data are left out.
void buyAll(Trial& trial, const std::vector<std::string>& team, const Buy& buy) {
  for (bool more = true; more;) {
    more = false;
    for (const std::string& id : team)
      if (const Hero* hero = trial.world().get<HeroList>().getHeroById(id)) more = buy(trial, *hero) || more;
  }
}

bool buyQuality(Trial& trial, const Hero& hero) {
  const HeroGrowth growth(trial.world());
  if (!trial.pay(growth.qualityStep(hero))) return false;
  trial.set(growth.nextQualityChanges(hero));
  return true;
}

bool buyStar(Trial& trial, const Hero& hero) {
  if (!trial.pay(HeroGrowth(trial.world()).starStep(hero))) return false;
  trial.set(heroPath(hero.getId(), "star"), hero.getStar() + 1);
  return true;
}

bool buySkills(Trial& trial, const Hero& hero) {
  constexpr int kRound = 8;
  const HeroGrowth::QuickSkills quick = HeroGrowth(trial.world()).quickSkills(hero, kRound);
  if (quick.levels.empty() || !trial.pay({quick.costs})) return false;
  Changes learnt;
  for (const auto& [slot, level] : quick.levels)
    learnt.emplace_back(heroPath(hero.getId(), "skills." + slot + ".level"), level);
  trial.set(learnt);
  return true;
}

/// Pays for the next quality of a piece of equipment. Missing materials are bought with diamonds if they cost very few.
bool payEquipQuality(Trial& trial, const HeroEquip& piece) {
  constexpr std::int64_t kMostDiamonds = 5;
  const EquipGrowth growth(trial.world());
  if (trial.pay(growth.qualityStep(piece))) return true;
  const GrowthStep bought = growth.qualityStepByDiamond(piece);
  const bool dear = std::ranges::any_of(bought.costs, [](const Amount& cost) {
    return cost.id == CurrencyIdKind::kDiamond && cost.amount > kMostDiamonds;
  });
  return !dear && trial.pay(bought);
}

bool buyEquips(Trial& trial, const Hero& hero) {
  const EquipGrowth growth(trial.world());
  Changes bought;
  for (const auto& piece : hero.getEquips()) {
    const std::string path = heroPath(hero.getId(), "equips." + piece->getId() + ".");
    const EquipGrowth::Levels levels = growth.allLevels(*piece);
    const std::string next = piece->getNextQualityId();
    if (levels.level > piece->getLevel() && trial.pay({levels.costs})) {
      bought.emplace_back(path + "level", levels.level);
    } else if (payEquipQuality(trial, *piece)) {
      bought.emplace_back(path + "quality", trial.world().config().row<EquipStepRow>(next).quality);
      bought.emplace_back(path + "qualityId", next);
    }
  }
  trial.set(bought);
  return !bought.empty();
}

/// Uses all ordinary experience items, each time for the hero with the lowest level.
void useAllExpItems(Trial& trial, const std::vector<std::string>& team) {
  World& world = trial.world();
  const HeroGrowth growth(world);
  std::int64_t left = growth.expInBag();
  std::multimap<int, const Hero*> byLevel;
  for (const std::string& id : team)
    if (const Hero* hero = world.get<HeroList>().getHeroById(id)) byLevel.emplace(hero->getLevel(), hero);
  std::map<std::string, int> levels;
  while (!byLevel.empty()) {
    const auto [level, hero] = *byLevel.begin();
    byLevel.erase(byLevel.begin());
    const std::int64_t need = growth.needExp(level) - (level == hero->getLevel() ? hero->getExp() : 0);
    if (level >= growth.levelLimit(false) || growth.needExp(level) == 0) continue;
    if (need > left) break;
    left -= need;
    levels[hero->getId()] = level + 1;
    byLevel.emplace(level + 1, hero);
  }
  Changes grown;
  for (const auto& [id, level] : levels) grown.emplace_back(heroPath(id, "level"), level);
  trial.set(grown);
}

std::vector<std::string> membersOf(World& world, std::string_view teamType) {
  std::vector<std::string> members;
  const Team team = TeamRules(world).forFight(teamType);
  for (const Team::Places& wave : team.getWaves())
    for (const auto& [place, id] : wave)
      if (world.get<HeroList>().hasHero(id)) members.push_back(id);
  return members;
}

/// Tries each way to grow on a copy of the player's data, and compares the team's combat value before and after.
class Adviser {
 public:
  Adviser(World& world, std::string_view teamType, std::string_view environment)
      : _world(world),
        _teamType(teamType),
        _environment(environment),
        _now(strength(world)),
        _team(membersOf(world, teamType)) {}

  std::vector<GrowthWay> ways() {
    addTeam();
    const double fromQuality = addPurchases(Kind::Quality, "Hero_Quality", buyQuality);
    addLevels(fromQuality);
    addPurchases(Kind::Skill, "Hero_Skill", buySkills);
    addPurchases(Kind::Equip, "Hero_Equip", buyEquips);
    addPurchases(Kind::Star, "Hero_StarUp", buyStar);
    addDraw();
    // The smallest gain to mention, as a share of the team's combat value.
    constexpr double kNoticed = 0.01;
    std::erase_if(_ways, [this](const GrowthWay& way) { return way.gain < kNoticed * _now; });
    std::ranges::stable_sort(_ways, [](const GrowthWay& one, const GrowthWay& other) { return one.gain > other.gain; });
    return std::move(_ways);
  }

 private:
  bool isOpen(const char* function) const { return SystemKeeper(_world).isUnlock(function).unlocked; }
  double strength(World& world) const {
    return CombatSystem(world).combatOf(TeamRules(world).forFight(_teamType), _environment);
  }
  double average() const { return _team.empty() ? 0 : _now / static_cast<double>(_team.size()); }

  /// Keeps only the best way of each kind.
  void add(Kind kind, double gain, const std::string& hero = {}) {
    const auto known = std::ranges::find_if(_ways, [&](const GrowthWay& way) { return way.kind == kind; });
    if (gain <= (known == _ways.end() ? 0 : known->gain)) return;
    if (known != _ways.end()) _ways.erase(known);
    _ways.push_back({kind, gain, hero});
  }
  /// The hero who has gained most in the trial.
  std::string mostGrown(Trial& trial) const {
    std::string best;
    double most = 0;
    for (const std::string& id : _team) {
      const Hero* grown = trial.world().get<HeroList>().getHeroById(id);
      if (!grown) continue;
      const double gain =
          grown->getCombat(_environment) - _world.get<HeroList>().getHeroById(id)->getCombat(_environment);
      if (gain > most) {
        most = gain;
        best = id;
      }
    }
    return best;
  }

  double addPurchases(Kind kind, const char* function, const Buy& buy) {
    if (!isOpen(function)) return 0;
    Trial trial(_world);
    buyAll(trial, _team, buy);
    const double gain = strength(trial.world()) - _now;
    add(kind, gain, mostGrown(trial));
    return gain;
  }

  /// Adds the gain from levels, and from the qualities that only the new levels allow. `fromQuality` is the gain from
  /// qualities that need no new levels, which is left out.
  void addLevels(double fromQuality) {
    if (!isOpen("Hero_LevelUp")) return;
    Trial trial(_world);
    useAllExpItems(trial, _team);
    const std::string hero = mostGrown(trial);
    if (isOpen("Hero_Quality") && !hero.empty())
      buyAll(trial, _team, buyQuality);
    else
      fromQuality = 0;
    add(Kind::Level, strength(trial.world()) - _now - fromQuality, hero);
  }

  /// Adds the gain from the strongest heroes, if the team has room. In contests a full team counts too, because it may
  /// have been saved long ago, and nobody looks at it before a fight. A hero who is far behind the others should get
  /// levels first; if there are no experience items for him, he is recommended as he is.
  void addTeam() {
    // The tower fills its teams by itself.
    if (_teamType == TeamType::kInfiniteTower) return;
    const TeamRules rules(_world);
    if (!rules.isCanEmbattle(_teamType) && !TeamRules::defends(_teamType)) return;
    const Team team = rules.forFight(_teamType), best = rules.strongest(_teamType);
    const CombatSystem combat(_world);
    double gain = combat.combatWithBench(best, _environment) - combat.combatWithBench(team, _environment);
    for (const auto& [id, hero] : _world.get<HeroList>().getHeros()) {
      const bool comes = best.isInTeam(id) && !team.isInTeam(id);
      if (comes && isFarBehind(*hero) && addLevelsFor(id)) gain -= hero->getCombat(_environment);
    }
    add(Kind::Team, gain);
  }
  bool isFarBehind(const Hero& hero) const { return hero.getCombat() < 0.5 * average(); }
  /// Recommends levels for a hero who is far behind. False if the experience items in the bag don't help him enough.
  bool addLevelsFor(const std::string& id) {
    if (!isOpen("Hero_LevelUp")) return false;
    Trial trial(_world);
    useAllExpItems(trial, {id});
    if (isOpen("Hero_Quality")) buyAll(trial, {id}, buyQuality);
    const Hero* grown = trial.world().get<HeroList>().getHeroById(id);
    if (!grown || isFarBehind(*grown)) return false;
    add(Kind::Level, grown->getCombat(_environment), id);
    return true;
  }

  /// Adds the gain from heroes who are likely to come with free draws, for places in the team that no hero can take
  /// yet.
  void addDraw() {
    if (!isOpen("Draw_Hero")) return;
    const int room = TeamRules(_world).layout(_teamType).places() - _world.get<HeroList>().getHeroCount();
    if (room <= 0) return;
    double heroes = 0;
    for (const char* pool : {"HeroDiamondOnce", "HeroGoldOnce"}) heroes = std::max(heroes, likelyHeroes(pool));
    add(Kind::Draw, std::min(heroes, static_cast<double>(room)) * newHeroCombat());
  }

  double likelyHeroes(std::string_view pool) const {
    const Recruit recruit(_world);
    const auto row = recruit.pool(pool);
    double chance = 0;
    for (const Recruit::Chance& one : recruit.chances(pool))
      if (one.kind == "HERO") chance += one.chance;
    for (const Value& promise : row["Guarantee"].items())
      chance = std::max(chance, 1 / (promise["after"].number() + 1));
    const std::int64_t draws =
        recruit.isFree(pool) + _world.get<Bag>().count(row["Coupon"].view()) / row["CouponCost"].integer(1);
    return chance * static_cast<double>(draws);
  }

  /// The combat value of a new hero of ordinary rarity.
  double newHeroCombat() const {
    constexpr int kOrdinary = 11;
    for (const HeroBaseRow& row : _world.config().rows<HeroBaseRow>()) {
      if (row.rarity != kOrdinary || _world.get<HeroList>().hasHero(row.id)) continue;
      Trial trial(_world);
      trial.set(heroPath(row.id), HeroGrowth(trial.world()).newHero(row.id));
      return trial.world().get<HeroList>().getHeroById(row.id)->getCombat(_environment);
    }
    return 0;
  }

  World& _world;
  const std::string _teamType, _environment;
  const double _now;
  const std::vector<std::string> _team;
  std::vector<GrowthWay> _ways;
};

}  // namespace

std::vector<GrowthWay> growthWays(World& world, std::string_view teamType, std::string_view environment) {
  return Adviser(world, teamType, environment).ways();
}

int nextLevelToGrow(World& world, std::string_view teamType) {
  const HeroGrowth growth(world);
  int next = 0;
  for (const std::string& id : membersOf(world, teamType)) {
    const Hero& hero = *world.get<HeroList>().getHeroById(id);
    if (growth.nextQuality(hero.getQuality()) == 0) continue;
    const int level = growth.levelForQuality(hero.getQuality());
    if (level <= std::max(hero.getLevel(), world.get<Player>().getLevel())) return 0;
    next = next == 0 ? level : std::min(next, level);
  }
  return next;
}

}  // namespace qel
