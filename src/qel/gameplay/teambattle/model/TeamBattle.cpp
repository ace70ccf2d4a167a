/*
 * Answers questions about rivals, the team, its boxes and the heroes met from the config tables
 * and the player's synchronized data. Nothing is cached or changed here: each call reads `team()`
 * again, so an answer is as new as the last synchronization. Loops over the members go through
 * slots 1 to `kPlaces` and take an empty `rid` for a free slot. `withEverybody` and `allows`
 * belong together: one completes a placement, the other checks it.
 */
#include "qel/gameplay/teambattle/model/TeamBattle.h"

#include <algorithm>
#include <set>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"

namespace qel {

// --- the rivals

const Value& TeamBattle::team() const { return _world.get<PlayerSync>().part("tbInfo")["team"]; }

std::vector<std::string> TeamBattle::getRivals() const { return _world.config().getKeysOfTable("TeamBattleLibrary"); }

RowOf<"TeamBattleLibrary"> TeamBattle::getRivalConfig(std::string_view rivalId) const {
  return _world.config().row<"TeamBattleLibrary">(rivalId);
}

std::string TeamBattle::getHeroIdByRivalId(std::string_view rivalId) const {
  return getRivalConfig(rivalId)["Hero"].text();
}

bool TeamBattle::isOpenToPlayer(std::string_view rivalId) const {
  return _world.get<HeroList>().hasHero(getHeroIdByRivalId(rivalId));
}

int TeamBattle::getDifficulty(std::string_view rivalId) const { return getRivalConfig(rivalId)["Difficulty"].asInt(); }

std::string TeamBattle::getDifficultyName(std::string_view rivalId) const {
  // Difficulties count from 1 and the list from 0, so difficulty 3 reads entry 2. The lower limit
  // of 1 keeps a difficulty of 0 from becoming a huge unsigned index.
  const auto place = static_cast<std::size_t>(std::max(getDifficulty(rivalId), 1)) - 1;
  return _world.strings().get(_world.config().constant("TeamBattleLevel").at(place)["name"].view());
}

std::string TeamBattle::getClubBossModel(std::string_view rivalId) const {
  const Value& models = getRivalConfig(rivalId)["EnemyModel"];
  return models.at(models.size() - 1).text();
}

std::string TeamBattle::getClubBossName(std::string_view rivalId) const {
  const Value& names = getRivalConfig(rivalId)["EnemyName"];
  return names.empty() ? "" : _world.strings().get(names.at(names.size() - 1).view());
}

// --- the team

TeamBattleMember TeamBattle::getPlayerByIndex(int slot) const {
  return readFields<TeamBattleMember>(team()["players"][std::to_string(slot)]);
}

TeamBattleMember TeamBattle::getPlayerByRid(std::string_view rid) const {
  // Free slots have an empty `rid` as well, so without the test for an empty argument, "" would
  // find the first free slot.
  for (int slot = 1; slot <= kPlaces; ++slot)
    if (TeamBattleMember member = getPlayerByIndex(slot); !rid.empty() && member.rid == rid) return member;
  return {};
}

TeamBattleMember TeamBattle::own() const { return getPlayerByRid(_world.get<Player>().getRid()); }

// Counts the entries and doesn't look at the members: one entry gives 3, which is what `isAlone`
// tests for.
int TeamBattle::getTeamShortNums() const { return kPlaces - static_cast<int>(team()["players"].size()); }

bool TeamBattle::hasRoom() const {
  // A full team can still have room. With four members, one of them a neighbour who hasn't won a
  // fight, `getTeamShortNums` is 0, but this is true.
  for (int slot = 1; slot <= kPlaces; ++slot)
    if (const TeamBattleMember member = getPlayerByIndex(slot); member.rid.empty() || member.makesRoom()) return true;
  return false;
}

bool TeamBattle::isHasHeroForType(std::string_view heroType) const {
  for (int slot = 1; slot <= kPlaces; ++slot)
    if (getPlayerByIndex(slot).trait == heroType) return true;
  return false;
}

int TeamBattle::getChallengeTimes() const { return _world.config().constant("TeamBattleChallengeTimes").asInt(); }

int TeamBattle::cellCount() const {
  ConfigReader& config = _world.config();
  return config.row<BattleMatrixRow>(config.constant("TeamBattle_Matrix").view()).battleField;
}

TeamBattle::Places TeamBattle::withEverybody(const Places& known) const {
  Places places;
  Team::Places taken;
  // Known cells are kept as they are, even if two slots name the same one; `allows` refuses that
  // later. The inner assignment yields the cell, which becomes the key in `taken`.
  for (const auto& [slot, cell] : known)
    if (const TeamBattleMember member = getPlayerByIndex(slot); !member.rid.empty())
      taken[places[slot] = cell] = member.heroId;
  // Tanks choose in the first pass, so that nobody else takes a front cell before them. If only
  // slot 3 has a new tank, it gets its cell before a new member in slot 1.
  for (const bool guards : {true, false})
    for (int slot = 1; slot <= kPlaces; ++slot) {
      const TeamBattleMember member = getPlayerByIndex(slot);
      if (member.rid.empty() || places.contains(slot) || (member.trait == HeroType::kTank) != guards) continue;
      places[slot] = TeamRules::freeCell(taken, cellCount(), guards);
      // The next call of `freeCell` has to see this cell as occupied.
      taken[places[slot]] = member.heroId;
    }
  return places;
}

bool TeamBattle::allows(const Places& places) const {
  std::set<int> taken;
  for (int slot = 1; slot <= kPlaces; ++slot) {
    if (getPlayerByIndex(slot).rid.empty()) continue;
    const auto place = places.find(slot);
    // The order matters: `place` may only be read once it is known to exist, and the insertion
    // comes last. It fails for a cell already in the set, so slots 1 and 2 both on cell 5 are
    // refused.
    if (place == places.end() || place->second < 1 || place->second > cellCount() ||
        !taken.insert(place->second).second)
      return false;
  }
  return true;
}

template <class Test>
bool TeamBattle::isTrueOfAnotherMember(Test test) const {
  // The player himself is left out, so his own hero or buff doesn't count as taken by another.
  // Free slots are skipped, because their empty ids could match an empty argument.
  const std::string own = _world.get<Player>().getRid();
  for (int slot = 1; slot <= kPlaces; ++slot)
    if (const TeamBattleMember member = getPlayerByIndex(slot);
        !member.rid.empty() && member.rid != own && test(member))
      return true;
  return false;
}

std::vector<std::string> TeamBattle::getHerosForTeam() const {
  std::vector<const Hero*> heroes;
  for (const auto& [id, hero] : _world.get<HeroList>().getHeros()) heroes.push_back(hero.get());
  // Heroes of equal combat keep the order in which `getHeros` lists them, so repeated calls don't
  // shuffle them.
  std::ranges::stable_sort(heroes, [](const Hero* a, const Hero* b) { return a->getCombat() > b->getCombat(); });
  std::vector<std::string> ids;
  for (const Hero* hero : heroes) ids.push_back(hero->getId());
  return ids;
}

bool TeamBattle::isOtherPlayerHero(std::string_view heroId) const {
  return isTrueOfAnotherMember([&](const TeamBattleMember& member) { return member.heroId == heroId; });
}

std::vector<std::string> TeamBattle::getSortBuffs() const {
  std::vector<std::string> buffs;
  for (const Value& buff : _world.config().constant("TeamBattle_Buffs").items()) buffs.push_back(buff.text());
  return buffs;
}

bool TeamBattle::isOtherPlayerBuff(std::string_view buffId) const {
  return isTrueOfAnotherMember([&](const TeamBattleMember& member) { return member.buffId == buffId; });
}

// --- the boxes

TeamBattleBox TeamBattle::getTeamBoxGetInfo(int index) const {
  return readFields<TeamBattleBox>(team()["boxes"][std::to_string(index)]);
}

bool TeamBattle::hasOpenBox() const {
  for (int index = 1; index <= kPlaces; ++index)
    if (getTeamBoxGetInfo(index).rid == _world.get<Player>().getRid()) return true;
  return false;
}

std::vector<TeamBattleCollect> TeamBattle::getCollects() const {
  std::vector<TeamBattleCollect> collects;
  for (const std::string& id : _world.config().getKeysOfTable("TeamBattleCollect")) collects.emplace_back(_world, id);
  return collects;
}

bool TeamBattle::isCollectRewardToGet() const {
  const auto collects = getCollects();
  return std::ranges::any_of(collects, [](const TeamBattleCollect& one) {
    return one.getStatus() == TeamBattleCollect::Status::kFinishNotGet;
  });
}

}  // namespace qel
