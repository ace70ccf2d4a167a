/*
 * Works out how strong fighters and enemy parties are in one run, and builds battles from the
 * result. effects() sums perks and bonuses; makeMember() turns a table row, and the player's hero
 * behind it if there is one, into a scaled unit, and strengthen() adds the sums. member() caches
 * that unit in full health, while the run holds the remaining health as a share, which combatOf()
 * and battle() apply. Enemies go another way: rivals() scales a whole party to the combat that the
 * floor recommends. The caches don't notice a changed run.
 */
#include "server/features/myth/MythFighters.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <set>

#include "common/Compound.h"
#include "common/Number.h"
#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "protocol/myth.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/battle/extensions/BossBattle.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/Team.h"
#include "qel/gameplay/myth/model/MythEnemyRow.h"
#include "qel/gameplay/myth/model/MythStageRow.h"

namespace qel {
namespace {

// Also the number of heroes over whom averageOfBestSix() takes the average, so another value would
// change the strength of lent fighters too.
constexpr std::size_t kStartingFighters = 6;
// Strength times this is combat, which also counts skills. A row of "MythStage" can set another factor.
constexpr double kCombatPerStrength = 1.2;
constexpr const char* kWolf = "MythHeroM004";
/// The items that activate the wolf's passive skills: the first item the first skill, and so on.
constexpr const char* kWolfItems[] = {"MI_Claw", "MI_Bone", "MI_Sinew", "MI_Tooth"};
// The fighters whose skills get stronger by bonuses of the third map.
constexpr const char* kBellRingers[] = {"MythHeroH004", "MythHeroH005"};
// The feature that gives the two bell ringers another unique skill.
constexpr const char* kAwakens = "Myth_M03_opbuff_1";

// Counts hpMax and not hp, so missing health as such doesn't lower it. With attack 100, defence
// 30, both rates 1 and 200 health it is 40 + 30 + 10 = 80. Critical hits, blocks and the other
// rates don't enter.
double strengthOf(const UnitData& unit) {
  return 0.4 * unit.values.atk * unit.values.atkrate + unit.values.def * unit.values.defrate + unit.hpMax / 20;
}

/// Leaves a unit this share of its health, and lowers attack and defence so that half the health is half the strength.
void wound(UnitData& unit, double share) {
  // Rounded up, so that a fighter with a tiny share left doesn't enter a battle with 0 health. A
  // share of 0 does give 0, by which rivals() finds the beaten.
  unit.hp = std::ceil(unit.hpMax * share);
  // The root splits the loss between attack and defence: with a quarter of the health both keep
  // half of their value. The share must not be negative.
  unit.values.atk *= std::sqrt(share);
  unit.values.def *= std::sqrt(share);
}

// All three parts of strengthOf() grow by the factor, so strength does too, apart from the
// rounding of health. The unit ends up in full health, so this has to come before wound(), which
// it would undo.
void scale(UnitData& unit, double factor) {
  unit.hp = unit.hpMax = std::max(1.0, floorFixed(unit.hpMax * factor));
  unit.values.atk *= factor;
  unit.values.def *= factor;
}

// Health is multiplied, but the rates are added to. Two calls with 0.1 raise 1000 health to 1100
// and then 1210, while an attack rate of 1 becomes 1.2. An attribute that isn't listed changes
// nothing. Like scale(), HP_RATE fills up the health.
void addShare(UnitData& unit, std::string_view attribute, double share) {
  FightValues& values = unit.values;
  const std::pair<std::string_view, double*> known[] = {
      {"ATK_RATE", &values.atkrate},    {"DEF_RATE", &values.defrate},  {"CRITRATE", &values.critrate},
      {"BLOCKRATE", &values.blockrate}, {"HURTRATE", &values.hurtrate}, {"UNHURTRATE", &values.unhurtrate}};
  if (attribute == "HP_RATE") unit.hp = unit.hpMax = floorFixed(unit.hpMax * (1 + share));
  for (const auto& [name, value] : known)
    if (name == attribute) *value += share;
}

}  // namespace

// --- the run's place

RowOf<"MythPoint"> MythFighters::point() const { return _world.config().row<"MythPoint">(_run.pointId); }
const MythMapRow& MythFighters::map() const { return _world.config().row<MythMapRow>(point()["Map"].view()); }

// Floors count from 1. With 20 rows, floor 21 takes row 20 - 5 + 1 + 0 = 16, floor 25 takes row 20
// and floor 26 row 16 again. A point whose floors go past its last row needs at least five rows,
// or the place would fall below 1.
RowOf<"MythFloor"> MythFighters::floorRow(int floor) const {
  const auto rooms = static_cast<int>(point()["Room"].size());
  constexpr int kAgain = 5;
  const int place = floor <= rooms ? floor : rooms - kAgain + 1 + (floor - rooms - 1) % kAgain;
  return _world.config().row<"MythFloor">(point()["Room"].at(static_cast<std::size_t>(place) - 1).view());
}

double MythFighters::recommendedCombat(int floor) const {
  const auto rooms = static_cast<int>(point()["Room"].size());
  // Takes the last row for far floors, not the one that floorRow() would repeat. Otherwise the
  // growth would start from the lower value of an earlier row and jump back every five floors.
  const double known = floorRow(std::min(floor, rooms))["CombatValue"].number();
  return floor <= rooms ? known : floorFixed(known * compound(point()["Growth"].number(), floor - rooms));
}

int MythFighters::lastFloor() const { return static_cast<int>(point()["Room"].size()); }

bool MythFighters::bringsGoods() const {
  // So many floors after the last row still give goods.
  constexpr int kStillPaid = 5;
  // With 20 rows an endless point gives goods up to floor 25, and from floor 26 on it doesn't. A
  // point that isn't endless always gives them.
  return !endless() || _run.floor - lastFloor() <= kStillPaid;
}

// --- perks and bonuses

Value MythFighters::effects() const {
  Value effects = Value::map();
  // All three categories exist from the start, even without any perk, so strengthen() and the
  // client find the same shape each time.
  for (const char* category : {"HERO", "ORSA", "TEAM"})
    effects.set(category, Value::map({{"attrs", Value::map()}, {"features", Value::map()}}));
  // Adds to what is there already, so perks and bonuses with the same key in the same category sum
  // up.
  const auto add = [&](const Value& row, std::string_view key, double value) {
    Value& part = effects.edit(row["Category"].view()).edit(row["Part"].view());
    part.set(key, part[key].number() + value);
  };
  ConfigReader& config = _world.config();
  // A perk counts once for each of its levels: level 3 of one worth 0.05 adds 0.15. The player's
  // stored data is the source here, not the run.
  for (const auto& [id, level] : _player.at(protocol::myth::mythPath("grow")).members()) {
    const auto row = config.row<"MythGrow">(id);
    if (row.isMap()) add(row, row["Key"].view(), row["Value"].number() * level.number());
  }
  // A bonus has no level, but may carry several values, which all go to the category and part of
  // its row.
  for (const std::string& pin : _run.buffs) {
    const auto row = config.row<"MythBuff">(pin);
    for (const auto& [key, value] : row["Values"].members()) add(row, key, value.number());
  }
  return effects;
}

// Sees only the features of TEAM. Those of HERO and ORSA reach fighters through strengthen()
// alone. Each call sums everything anew, so a bonus that the run has just got counts at once.
double MythFighters::perk(std::string_view feature) const {
  const Value all = effects();
  return all["TEAM"]["features"][feature].number();
}

// --- fighters

Hero* MythFighters::ownHero(std::string_view fighter) const {
  // A row without inheritHero has no hero of the player behind it, so its fighter is handled as a
  // lent one.
  const std::string hero = _world.config().row<MythEnemyRow>(fighter).inheritHero;
  return hero.empty() ? nullptr : _world.get<HeroList>().getHeroById(hero);
}

std::string MythFighters::fighterOf(std::string_view hero) const {
  std::string fighter;
  // The first row that fits is the default, and a later one replaces it only if it is in the run.
  // So the row in the run wins wherever it stands in the table.
  for (const std::string& id : _world.config().getKeysOfTable("MythEnemy"))
    if (_world.config().row<MythEnemyRow>(id).inheritHero == hero && ownHero(id) &&
        (fighter.empty() || _run.fighters.contains(id)))
      fighter = id;
  return fighter;
}

// Compares inheritFlags and not the ids of the rows, because a hero may have two rows with
// different ids.
bool MythFighters::includes(std::string_view fighter) const {
  const auto heroOf = [this](std::string_view id) { return _world.config().row<MythEnemyRow>(id).inheritFlags; };
  return std::ranges::any_of(_run.fighters,
                             [&, hero = heroOf(fighter)](const auto& one) { return heroOf(one.first) == hero; });
}

const MythFighters::Member& MythFighters::member(const std::string& fighter) const {
  // The empty entry is in the map before makeMember() runs, so makeMember() and what it calls must
  // not ask member() for the same fighter: they would get the unfinished one. References that were
  // handed out stay valid, because a std::map doesn't move its entries.
  const auto [found, isNew] = _members.try_emplace(fighter);
  if (isNew) found->second = makeMember(fighter);
  return found->second;
}

namespace {

/// Adds what a hero has only on this map: tags, and passive skills that he doesn't have elsewhere.
void addMapSkills(const UnitData& lent, const Value& fromHome, UnitData& own) {
  for (const std::string& tag : lent.tags)
    if (std::ranges::find(own.tags, tag) == own.tags.end()) own.tags.push_back(tag);
  // A skill is known if the hero's config lists it or the unit carries it. The first test matters
  // for a passive that the unit lacks although the hero could have it at home: the map doesn't
  // give it away.
  const auto knows = [&](const SkillData& skill) {
    return std::ranges::any_of(fromHome.items(), [&](const Value& id) { return id.view() == skill.id; }) ||
           std::ranges::any_of(own.skills, [&](const SkillData& one) { return one.id == skill.id; });
  };
  // Since own.skills grows in this loop and knows() looks at it each time, a skill that the lent
  // unit has twice is added once.
  for (const SkillData& skill : lent.skills)
    if (skill.kind == SkillKind::Passive && !knows(skill)) own.skills.push_back(skill);
}

}  // namespace

double MythFighters::inheritedCombat(const Hero& hero) const {
  // Computed once for all heroes, since perk() sums all perks and bonuses on each call.
  if (!_inherited) _inherited = map().inherit + perk("inherit");
  const Value& stars = _world.config().constant("Myth_StarInherit");
  // The shares for the map and for the stars are added before they multiply. With 0.5 from the
  // map, 0.1 from the perk and 0.05 for the stars, a combat of 10000 becomes 6500. The list of
  // stars begins with the entry for 0 stars.
  return hero.getCombat(GameEnvType::kMyth) *
         (*_inherited + stars.at(static_cast<std::size_t>(hero.getStar())).number());
}

double MythFighters::averageOfBestSix() const {
  if (_averageOfBestSix) return *_averageOfBestSix;
  std::vector<double> heroes;
  for (const auto& [id, hero] : _world.get<HeroList>().getHeros()) heroes.push_back(inheritedCombat(*hero));
  // Sorting through reverse iterators puts the highest first, so the resize below cuts off the
  // weakest. With fewer than six heroes it fills up with zeros: 600 and 300 alone give 900 / 6 =
  // 150.
  std::sort(heroes.rbegin(), heroes.rend());
  heroes.resize(kStartingFighters);
  _averageOfBestSix = std::accumulate(heroes.begin(), heroes.end(), 0.0) / kStartingFighters;
  return *_averageOfBestSix;
}

/// A fighter who is one of the player's own heroes has inheritedCombat(), or the combat of a lent hero if that is more.
MythFighters::Member MythFighters::makeMember(const std::string& fighter) const {
  // Lent heroes have three quarters of the average of the player's six best. Rows of "MythEnemy" have a strength of
  // about 100, those of chiefs have more.
  constexpr double kFills = 0.75 / 100;
  const BattleBuilder builder(_world);
  Member member;
  member.unit = builder.enemy("MythEnemy", fighter).value_or(UnitData{});
  // Measured on the unit of the table, before an own hero may replace it below.
  const double row = strengthOf(member.unit);
  // With an average of 8000, a row of strength 100 gets 0.0075 * 8000 * 100 = 6000, and one of 120
  // gets 7200.
  member.combat = kFills * averageOfBestSix() * row;
  if (const Hero* hero = ownHero(fighter)) {
    // The player's hero takes the place of the unit from the table, which is kept for a moment to
    // pass on its tags and passive skills.
    const UnitData stranger =
        std::exchange(member.unit, builder.fighter(fighterRecord(_world, *hero, GameEnvType::kMyth)));
    addMapSkills(stranger, hero->getConfig()["PassiveSkill"], member.unit);
    member.combat = std::max(member.combat, inheritedCombat(*hero));
    // The unit comes with its combat from outside the map, so the factor is the quotient of both:
    // 6500 to 10000 scales it by 0.65. The lower limit of 1 prevents a division by zero.
    scale(member.unit, member.combat / std::max(hero->getCombat(GameEnvType::kMyth), 1.0));
  } else {
    // Here the unit has the strength of its row, so combat is first turned into strength: 6000 /
    // 1.2 = 5000, and a row of 100 is scaled by 50.
    scale(member.unit, member.combat / kCombatPerStrength / std::max(row, 1.0));
  }
  // Has to be measured between scaling and strengthening. Combat then grows in the same ratio as
  // strength: from 5000 to 5500 turns 6000 into 6600. Bonuses that strengthOf() doesn't count,
  // such as critical hits or another skill, leave combat as it is.
  const double before = strengthOf(member.unit);
  strengthen(member.unit, fighter);
  member.combat *= strengthOf(member.unit) / std::max(before, 1.0);
  return member;
}

std::string MythFighters::awakenedUnique(std::string_view fighter) const {
  return perk(kAwakens) > 0 ? _world.config().row<MythEnemyRow>(fighter).uniqueAwakenSkill : "";
}

void MythFighters::strengthen(UnitData& unit, const std::string& fighter) const {
  // The unique skill is replaced first, so that the new one also gets the arguments that are set
  // further down. In the other order they would be lost.
  if (const std::string other = awakenedUnique(fighter); !other.empty())
    for (SkillData& skill : unit.skills)
      if (skill.kind == SkillKind::Unique) skill = BattleBuilder(_world).skill(other, unit.level, SkillKind::Unique);
  const Value all = effects();
  const auto state = _run.fighters.find(fighter);
  // The fighter need not be in the run: decideContent() asks for members who are only on offer.
  // They don't count as chiefs.
  const bool chief = state != _run.fighters.end() && state->second.chief;
  const bool ringer = std::find(std::begin(kBellRingers), std::end(kBellRingers), fighter) != std::end(kBellRingers);
  for (const auto& [category, effect] : all.members()) {
    const bool counts =
        category == "TEAM" || (category == "HERO" && chief) || (category == "ORSA" && fighter == kBellRingers[1]);
    if (!counts) continue;
    for (const auto& [attribute, share] : effect["attrs"].members()) addShare(unit, attribute, share.number());
    if (!ringer) continue;
    // Sets the value and doesn't add, and does so on each skill of the fighter. Features without
    // this prefix, such as those that perk() is asked for, are no arguments of skills.
    for (const auto& [feature, value] : effect["features"].members())
      if (feature.starts_with("Myth_"))
        for (SkillData& skill : unit.skills) skill.args.set(feature, value);
  }
  if (fighter != kWolf) return;
  // "Myth_M004_Passive2", for example, stays only while the run holds a "MI_Bone". An entry with
  // the amount 0 counts as not held. Skills with other ids stay.
  std::erase_if(unit.skills, [&](const SkillData& skill) {
    for (int i = 0; i < 4; ++i)
      if (skill.id == "Myth_M004_Passive" + std::to_string(i + 1)) {
        const auto held = _run.items.find(kWolfItems[i]);
        return held == _run.items.end() || held->second <= 0;
      }
    return false;
  });
}

double MythFighters::combatOf(const std::string& fighter) const {
  // The fighter must be in the run, or at() throws. A combat of 6600 with half the health left
  // gives 3300; a beaten fighter gives 0.
  return std::ceil(member(fighter).combat * _run.fighters.at(fighter).hp);
}

double MythFighters::teamCombat() const {
  double combat = 0;
  for (const auto& [position, fighter] : _run.team) combat += combatOf(fighter);
  return combat;
}

std::vector<std::string> MythFighters::candidates(bool owned) const {
  std::vector<std::pair<double, std::string>> found;
  // Several rows may stand for the same hero, who can join only once.
  std::set<std::string> heroes;
  // Starts with the heroes in the run, so none of their other rows is offered either.
  for (const auto& [id, fighter] : _run.fighters) heroes.insert(_world.config().row<MythEnemyRow>(id).inheritFlags);
  for (const MythEnemyRow& row : _world.config().rows<MythEnemyRow>()) {
    if (row.inheritHero.empty() || heroes.contains(row.inheritFlags)) continue;
    const Hero* hero = ownHero(row.id);
    if (owned != (hero != nullptr)) continue;
    // Marked only after the check for `owned`, so the first row that passes stands for the hero.
    heroes.insert(row.inheritFlags);
    // Negative, so that the ascending sort puts the strongest first. Lent ones all have 0, and the
    // stable sort leaves them in the order of the table.
    found.emplace_back(hero ? -hero->getCombat(GameEnvType::kMyth) : 0, row.id);
  }
  std::ranges::stable_sort(found, [](const auto& a, const auto& b) { return a.first < b.first; });
  std::vector<std::string> ids;
  for (auto& [combat, id] : found) ids.push_back(std::move(id));
  return ids;
}

std::vector<std::string> MythFighters::startingFighters() const {
  std::vector<std::string> fighters;
  std::set<std::string> heroes;
  // The size is tested first, so a hero for whom there is no room isn't marked as taken. insert()
  // tells whether the hero is new, which keeps a chief's second row out.
  const auto add = [&](const std::string& id) {
    if (fighters.size() < kStartingFighters && heroes.insert(_world.config().row<MythEnemyRow>(id).inheritFlags).second)
      fighters.push_back(id);
  };
  for (const std::string& chief : map().chief) add(chief);
  for (const bool owned : {true, false})
    for (const std::string& id : candidates(owned)) add(id);
  return fighters;
}

int MythFighters::places() const { return _world.config().row<BattleMatrixRow>(map().battleMatrix).battleField; }

std::map<std::string, std::string> MythFighters::bestTeam() const {
  std::vector<std::string> stands;
  for (const auto& [id, fighter] : _run.fighters)
    if (fighter.hp > 0 || fighter.chief) stands.push_back(id);
  // The chief comes before anyone stronger, so that the cut below can't remove him; checkTeam()
  // refuses a team without a chief.
  std::ranges::stable_sort(stands, [&](const std::string& a, const std::string& b) {
    const bool leadA = _run.fighters.at(a).chief, leadB = _run.fighters.at(b).chief;
    return leadA != leadB ? leadA : combatOf(a) > combatOf(b);
  });
  const BattleMatrixRow& matrix = _world.config().row<BattleMatrixRow>(map().battleMatrix);
  stands.resize(std::min(stands.size(), static_cast<std::size_t>(matrix.room())));
  // Comes after the cut, or a weak tank would push out a stronger fighter. Being stable, it keeps
  // the order by combat within both groups. With room for three, the chief, A with 900, and the
  // tanks B with 800 and C with 700 become B, the chief, A, if the chief is no tank.
  std::ranges::stable_sort(stands, [&](const std::string& a, const std::string& b) {
    const auto guard = [&](const std::string& id) { return member(id).unit.trait == HeroType::kTank; };
    return guard(a) && !guard(b);
  });
  std::map<std::string, std::string> team;
  for (std::size_t i = 0; i < stands.size(); ++i) team[std::to_string(i + 1)] = stands[i];
  return team;
}

Value MythFighters::record() const {
  Value heroes = Value::map(), chiefs = Value::list(), waves = Value::map(), items = Value::map();
  for (const auto& [id, fighter] : _run.fighters) {
    const Member& member = this->member(id);
    Value record = Value::map({{"chief", fighter.chief}, {"combat", combatOf(id)}});
    // Rounded up like in wound(), so the client shows the health with which the fighter would
    // enter a battle.
    record.set("status", Value::map({{"hp", std::ceil(member.unit.hpMax * fighter.hp)},
                                     {"hpMax", member.unit.hpMax},
                                     {"rp", fighter.rp}}));
    if (const Hero* hero = ownHero(id)) {
      Value souls = Value::map(), order = Value::list();
      // Slots without a soul are passed over. The list of ids keeps the order of the slots.
      for (const auto& slot : hero->getSoulSlotArray())
        if (const HeroSoulItem* soul = _world.get<HeroSoulBag>().getSoulById(slot->getSoulId())) {
          souls.set(slot->getSoulId(), soul->getAttrLevel());
          order.push(slot->getSoulId());
        }
      const Value& stars = _world.config().constant("Myth_StarInherit");
      record.set("inheritInfo",
                 Value::map({{"souls", souls},
                             {"soulIds", order},
                             {"star", hero->getStar()},
                             {"attrRateStar", stars.at(static_cast<std::size_t>(hero->getStar())).number()}}));
    }
    // Comes after the part for own heroes, which sets inheritInfo as a whole and would drop this
    // mark. Lent fighters get an inheritInfo with nothing but the mark.
    if (!awakenedUnique(id).empty()) record.edit("inheritInfo").set("awakenUnique", true);
    heroes.set(id, std::move(record));
  }
  for (const std::string& chief : map().chief) chiefs.push(chief);
  // Needs the heroes from the loop above, since each fighter of the team also gets his position in
  // his own record.
  for (const auto& [position, id] : _run.team) {
    waves.set(position, id);
    heroes.edit(id).set("teamIndex", position);
  }
  for (const auto& [id, amount] : _run.items) items.set(id, Value::map({{"itemId", id}, {"amount", amount}}));
  return Value::map({{"chiefHeroId", chiefs},
                     {"heroes", heroes},
                     {"team", Value::map({{"waves", Value::list({waves})}, {"sub", Value::map()}})},
                     {"reviveTimes", _run.revives},
                     {"bag", Value::map({{"items", items}})},
                     {"effects", effects()},
                     {"buyPerksTimes", _run.perksBought}});
}

// --- parties

double MythFighters::partyCombat(const MythStageRow& stage) const {
  return floorFixed(recommendedCombat(_run.floor) * stage.power);
}

PlayerSetup MythFighters::rivals(std::string_view stageId, const Value& enemyStatus) const {
  const BattleBuilder builder(_world);
  const MythStageRow& stage = _world.config().row<MythStageRow>(stageId);
  PlayerSetup rivals = builder.opponents(_world.config().row<"MythStage">(stageId), {},
                                         {.armyTable = "MythArmy", .enemyTable = "MythEnemy"});
  // The sum covers all waves and also enemies who are beaten already. So each one keeps his part
  // of the party's strength, and survivors don't grow when others fall.
  double rows = 0;
  for (const WaveData& wave : rivals.waves)
    for (const WaveMember& member : wave.formation) rows += strengthOf(member.fighter);
  // For a combat of 6000 and the factor 1.2 the party needs a strength of 5000. If its rows add up
  // to 250, each enemy is scaled by 20.
  const double wanted = partyCombat(stage) / stage.skills.value_or(kCombatPerStrength);
  const double guard = perk("boss");
  for (WaveData& wave : rivals.waves) {
    for (WaveMember& member : wave.formation) {
      scale(member.fighter, wanted / std::max(rows, 1.0));
      const std::vector<std::string>& tags = member.fighter.tags;
      if (std::ranges::find(tags, "MYTHBOSS") != tags.end()) member.fighter.values.unhurtrate -= guard;
      // Has to follow scale(), which fills up health. Entries are matched by position, and only
      // the quotient of hp and hpMax is used. An enemy without an entry stays in full health.
      for (const Value& status : enemyStatus.items())
        if (status["pos"].integer() == member.pos.front())
          wound(member.fighter, status["hp"].number() / status["hpMax"].number(1));
    }
    std::erase_if(wave.formation, [](const WaveMember& member) { return member.fighter.hp <= 0; });
  }
  return rivals;
}

Value MythFighters::party(std::string_view stageId) const {
  ConfigReader& config = _world.config();
  // Remembers which row of "MythEnemy" stands at which position, because the status below names
  // enemies by that id.
  std::map<int, std::string> rows;
  const MythStageRow& stage = config.row<MythStageRow>(stageId);
  for (const std::string& army : stage.stageArmy)
    for (const Value& enemy : config.row<"MythArmy">(army)["enemies"].items())
      for (const Value& pos : enemy["pos"].items()) rows[pos.asInt()] = enemy["id"].text();
  Value status = Value::list();
  const PlayerSetup party = rivals(stageId, {});
  // The order of these entries matters: applyFight() takes the entry at index 0 for the unit "b1",
  // the next for "b2", and so on.
  for (const WaveData& wave : party.waves)
    for (const WaveMember& member : wave.formation)
      status.push(Value::map({{"heroId", rows[member.pos.front()]},
                              {"pos", member.pos.front()},
                              {"hp", member.fighter.hpMax},
                              {"hpMax", member.fighter.hpMax}}));
  return Value::map(
      {{"stageId", stageId}, {"combat", partyCombat(stage)}, {"coin", coinsOf(stage)}, {"enemyStatus", status}});
}

BattleSetup MythFighters::battle(std::string_view stageId, const Value& enemyStatus,
                                 const std::map<std::string, std::string>& team, Value& ids) const {
  const BattleBuilder builder(_world);
  const MythStageRow& stage = _world.config().row<MythStageRow>(stageId);
  BattleSetup setup = builder.battle(stage.stageBattleConfig, map().battleMatrix, stage.victoryConditions);
  setup.isPve = setup.isMyth = true;

  // Beaten heroes don't add to the skills of the hall, just as they don't enter the battle.
  std::vector<std::string> ownHeroes;
  for (const auto& [position, fighter] : team)
    if (const Hero* hero = ownHero(fighter); hero && _run.fighters.at(fighter).hp > 0)
      ownHeroes.push_back(hero->getId());
  // The team is left empty here, because the formation is filled by hand below with the fighters
  // of the run.
  Value playerData = battlePlayerData(_world, Team(), GameEnvType::kMyth);
  playerData.set("skills", hallSkills(_world, ownHeroes));
  PlayerSetup player = builder.human(playerData, "a");
  WaveData& wave = player.waves.emplace_back();
  for (const auto& [position, fighter] : team) {
    const MythRun::Fighter& state = _run.fighters.at(fighter);
    if (state.hp <= 0) continue;
    // A copy, because the wound must not reach the cached member, who stays in full health.
    UnitData unit = member(fighter).unit;
    // The id follows the position, so the fighter at "3" is "a3" even if "1" and "2" are empty or
    // beaten.
    unit.id = "a" + position;
    wound(unit, state.hp);
    // The run may hold more rage than this unit can have.
    unit.rp = std::min(state.rp, unit.rpMax);
    player.combat += combatOf(fighter);
    ids.set(unit.id, fighter);
    wave.formation.push_back({{std::stoi(position)}, std::move(unit)});
  }
  builder.setPlayedByHand(player, Value::list({"AI_PVE_PlayerAuto", "AI_UNIQUE"}), playerData);
  builder.setPlayers(setup, std::move(player), rivals(stageId, enemyStatus));
  return setup;
}

}  // namespace qel
