/*
 * Works out what the collection gives to the player's heroes and answers the views' questions
 * about it. The constructor reads the fixed tables and subscribes to changes; from then on
 * refresh() takes the stored data, hands each hero its part, computes the levels of files and
 * teams, and switches their effects on or off. The active skills are kept in `_skills`, from which
 * the attributes and effect texts are read. Questions about stars, rewards and memories are
 * answered from the present heroes and the data of the last refresh.
 */
#include "qel/gameplay/collection/model/Collection.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {
namespace {

// The level of each skill is a total made in refresh(): the sum of team levels, the number of
// watched memories and the number of complete teams, in this order.
constexpr std::string_view kTeamSkill = "Attr_CollectTeam", kMemorySkill = "Attr_CollectMemory",
                           kEnergySkill = "Collect_Energy";

template <class Item>
const Item* findById(const std::vector<Item>& items, std::string_view id) {
  // A linear search. The pointer stays valid because the constructor alone adds to the lists that
  // are searched here.
  const auto found = std::ranges::find_if(items, [&](const Item& item) { return item.id == id; });
  return found == items.end() ? nullptr : &*found;
}

/// Whether the hero is in the game: `ifHidden` 1 means that, in spite of its name.
bool isInGame(World& world, std::string_view heroId) { return world.config().row<HeroBaseRow>(heroId).ifHidden == 1; }

}  // namespace

// `id` is declared before `config` and `effect` in the struct and so is set first; both
// initializers read it.
CollectionFile::CollectionFile(World& world, std::string fileId)
    : id(std::move(fileId)),
      config(world.config().requireRow<"CollectFile">(id)),
      effect(world, AttrSystemName::kCollectionFile, id) {
  // Filtered once here, so that refresh() can add up the experience of `heroes` without testing
  // each again.
  for (const Value& hero : config["HeroList"].items())
    if (isInGame(world, hero.view())) heroes.push_back(hero.text());
}

Collection::Collection(World& world)
    : _world(world), _shared(world, AttrSystemName::kCollectionShared), _foods(world, AttrSystemName::kCollectionFood) {
  ConfigReader& config = world.config();
  // The constant decides which teams are shown and in what order; the table only supplies their
  // rows.
  for (const Value& id : config.constant("Collect_P1_Index").items())
    _teams.push_back({id.text(), config.requireRow<"CollectTeam">(id.view())});
  for (const Value& id : config.constant("Collect_Group_Index").items())
    _groups.push_back({id.text(), config.requireRow<"CollectGroup">(id.view())});
  for (const std::string& id : config.getKeysOfTable("CollectMemory"))
    _memories.push_back({id, config.row<"CollectMemory">(id)});
  // Each file has its own allocation, so a growing vector moves only pointers and the file with
  // its effect stays where it is.
  for (const Value& id : config.constant("CollectTitleList").items())
    _files.push_back(std::make_unique<CollectionFile>(world, id.text()));
  for (const std::string& id : config.getKeysOfTable("CollectHero"))
    if (isInGame(world, id)) _heroes.emplace(id, HeroCollectionState(world, id));

  // Both must exist before the collection, because its content depends on the heroes and on won stages.
  world.get<HeroList>();
  world.get<Stages>();
  auto& player = world.get<PlayerSync>();
  // Other parts of "develop" change often without touching the collection, so they cause no
  // rebuild. Deletions use the same test as changes.
  const auto onDevelopChanged = [this](const Value& develop) {
    if (develop.contains("heroes") || develop.contains("collectInfo")) refresh();
  };
  // The callbacks capture `this`, so the collection must stay at its address while they are
  // connected.
  _connections.push_back(player.onChange("develop", onDevelopChanged));
  _connections.push_back(player.onDelete("develop", onDevelopChanged));
  // Won stages and player levels unlock parts of the collection, whose effects begin then.
  _connections.push_back(player.onChange("stages", [this](const Value&) { refresh(); }));
  _connections.push_back(world.events().on<None>(EVT_PLAYER_LEVELUP, [this](const None&) { refresh(); }));
}

const CollectionTeam* Collection::getGroupById(std::string_view id) const { return findById(_groups, id); }
const CollectionMemory* Collection::getMemoryById(std::string_view id) const { return findById(_memories, id); }

const HeroCollectionState* Collection::getHeroState(std::string_view heroId) const {
  const auto found = _heroes.find(heroId);
  return found == _heroes.end() ? nullptr : &found->second;
}

bool Collection::isComplete(const CollectionTeam& team) const {
  const auto heroes = team.getHero().items();
  return std::ranges::all_of(heroes, [this](const Value& id) { return _world.get<HeroList>().hasHero(id.view()); });
}

// Heroes the player lacks add nothing, so the sum also works for an incomplete team.
int Collection::getStars(const CollectionTeam& team) const {
  int stars = 0;
  for (const Value& id : team.getHero().items())
    if (const Hero* hero = _world.get<HeroList>().getHeroById(id.view())) stars += hero->getStar();
  return stars;
}

int Collection::getTeamLevel(const CollectionTeam& team) const {
  if (!isComplete(team)) return 0;
  const int stars = getStars(team);
  const auto steps = team.getReward().items();
  // For a complete team with 7 stars and steps at 3, 6 and 9, two steps are reached and the level
  // is 3.
  return 1 + static_cast<int>(
                 std::ranges::count_if(steps, [&](const Value& step) { return stars >= step["star"].integer(); }));
}

// Taken rewards are stored under their star number as text, and that is tested first. A number
// that is no step of the group stays locked. Unlike getTeamLevel(), this doesn't ask for a
// complete team.
CollectLockType Collection::getRewardStatus(const CollectionTeam& group, std::int64_t star) const {
  if (_data["groups"][group.id]["rewards"].has(std::to_string(star))) return CollectLockType::kUnlock;
  const auto steps = group.getReward().items();
  const bool exists = std::ranges::any_of(steps, [&](const Value& step) { return step["star"].integer() == star; });
  return exists && getStars(group) >= star ? CollectLockType::kCanUnlock : CollectLockType::kLock;
}

bool Collection::hasReward(const CollectionTeam& group) const {
  const auto steps = group.getReward().items();
  return std::ranges::any_of(steps, [&](const Value& step) {
    return getRewardStatus(group, step["star"].integer()) == CollectLockType::kCanUnlock;
  });
}

CollectLockType Collection::getMemoryStatus(const CollectionMemory& memory) const {
  if (_data["memories"].has(memory.id)) return CollectLockType::kUnlock;
  return SystemKeeper(_world).isConditionReached(memory.config["Condition"]) ? CollectLockType::kCanUnlock
                                                                             : CollectLockType::kLock;
}

std::int64_t Collection::getFileExp(std::string_view heroId) const {
  const Hero* hero = _world.get<HeroList>().getHeroById(heroId);
  if (!hero) return 0;
  const auto config = _world.config().row<"CollectHero">(heroId);
  const auto& grades = _world.config().getKeysOfTable("HeroQualityGrade");
  // The quality's position among the table's keys is the index into "FileQualityExp", so both must
  // keep the same order.
  const auto grade = std::ranges::find(grades, std::to_string(hero->getQuality())) - grades.begin();
  // Stars are turned into an index: 3 stars read entry 2. A hero with 0 stars reads entry 0, as
  // one with 1 star does.
  return config["FileGetExp"].integer() + config["FileQualityExp"].at(static_cast<std::size_t>(grade)).integer() +
         config["FileStarExp"].at(static_cast<std::size_t>(std::max(hero->getStar(), 1) - 1)).integer();
}

double Collection::getTotalEnergyEffect() const {
  double energy = 0;
  // Summed from the registered effects, not from `_skills`. Sources are matched by prefix, so one
  // whose name merely begins with the shared name counts too.
  for (const auto& [source, group] : _world.get<EffectManager>().groups())
    if (source.starts_with(AttrSystemName::kCollectionShared))
      for (const SpecialEffect& effect : group.specials)
        if (effect.effectType == SpecialEffectType::kEnergy) energy += effect.number;
  return energy;
}

std::vector<std::string> Collection::getTeamEffectDescs() const {
  // The skill is listed only while teams are unlocked and at least one is complete; otherwise
  // there are no texts.
  const auto skill = std::ranges::find_if(_skills, [](const EffectLevel& one) { return one.id == kEnergySkill; });
  if (skill == _skills.end()) return {};
  return _world.get<PrototypeFactory>().getSkillPrototype(skill->id).getEffectDescs(skill->level);
}

// Adds up numbers of the same type over all active skills. Food effects go to `_foods` and never
// enter `_skills`, so they are not part of these sums.
AttrNumbers Collection::getAttributes() const {
  AttrNumbers sums;
  for (const EffectLevel& skill : _skills)
    for (const std::string& id : _world.get<PrototypeFactory>().getSkillPrototype(skill.id).getAttrEffectIds(0)) {
      const auto effect = AttrEffectFormula::getAttrMapByEffectId(_world.config(), id, skill.level);
      for (const auto& [type, number] : effect->attrMap) sums.edit(type) += number;
    }
  return sums;
}

// Rebuilds everything from the stored data and the present heroes, so it can be called any number
// of times. `_data` has to be replaced first, because the steps after it read from it.
void Collection::refresh() {
  const SystemKeeper keeper(_world);
  const bool filesOpen = keeper.isUnlock("Collect_File").unlocked,
             teamsOpen = keeper.isUnlock("Collect_Collection").unlocked;
  _data = _world.get<PlayerSync>().part("develop.collectInfo");
  std::vector<EffectLevel> foods;
  for (auto& [heroId, state] : _heroes) {
    // Must precede the phase loop below, since isPhaseDone() answers from the data handed over
    // here.
    state.synchronize(_data["heroes"][heroId]);
    // The keys are the ids of made foods. An id without a row in the config is skipped.
    for (const auto& [food, made] : _data["heroes"][heroId]["foods"].members())
      if (const auto row = _world.config().row<"CollectPhase">(food); !row.isNull())
        foods.push_back({row["Attr"].text(), 1});
    // A finished phase gives its own effect on top of those of its foods.
    for (int phase = 1; phase <= state.getMaxPhase(); ++phase)
      if (state.isPhaseDone(phase))
        foods.push_back({state.getConfig()["Phase"].at(static_cast<std::size_t>(phase - 1))["attr"].text(), 1});
  }
  _foods.refreshEffect(foods);

  _skills.clear();
  for (const auto& file : _files) {
    std::int64_t exp = 0;
    for (const std::string& hero : file->heroes) exp += getFileExp(hero);
    // getUpExp() reads the entry for the current level, so counting has to restart at 0. With
    // needs of 100, 200 and 0 and 250 experience, the first step leaves 150 at level 1, and 150 is
    // short of 200. The 0 at the end stops the loop at the highest level.
    file->level = 0;
    while (file->getUpExp() > 0 && exp >= file->getUpExp()) {
      exp -= file->getUpExp();
      ++file->level;
    }
    file->curExp = exp;
    // While files are locked the level is still computed, but the effect is taken away and the
    // skill isn't listed.
    if (file->level > 0 && filesOpen) {
      file->effect.refreshEffectBySkillId(file->getAttrId(), file->level);
      _skills.push_back({file->getAttrId(), file->level});
    } else {
      file->effect.removeEffect();
    }
  }

  // Groups at levels 3, 1 and 0 give `teamLevels` 4 and `complete` 2. The album pages in `_teams`
  // don't count.
  int teamLevels = 0, complete = 0;
  for (const CollectionTeam& group : _groups) {
    teamLevels += getTeamLevel(group);
    complete += isComplete(group);
  }
  std::vector<EffectLevel> shared;
  if (complete > 0 && teamsOpen)
    shared = {{std::string(kTeamSkill), teamLevels}, {std::string(kEnergySkill), complete}};
  // Memories count even while teams are locked; with none watched, no skill is added.
  if (const auto memories = static_cast<int>(_data["memories"].size()))
    shared.push_back({std::string(kMemorySkill), memories});
  _shared.refreshEffectBySkillIds(shared);
  _skills.insert(_skills.end(), shared.begin(), shared.end());
}

}  // namespace qel
