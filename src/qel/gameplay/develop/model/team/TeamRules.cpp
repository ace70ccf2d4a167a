/*
 * Picks the team that goes into a fight and checks the ones a player wants to save. A team type
 * leads to a layout, and the layout decides the number of waves, the room in each and the bench.
 * inUse chooses between the saved team, the main team and the strongest heroes; forFight cuts that
 * choice to size, and forDefence may still replace the result. The teams are built as copies, so
 * the ones in TeamBook stay as the player saved them.
 */
#include "qel/gameplay/develop/model/team/TeamRules.h"

#include <algorithm>
#include <set>
#include <utility>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {
namespace {

// The cells of the largest field.
constexpr int kMostCells = 9;

/// Contests whose layout changes with the season, and the part of the player's data that names it as "matrix".
constexpr std::pair<std::string_view, const char*> kSeasonal[] = {
    {TeamType::kArena, "arena"}, {TeamType::kArenaGroup, "groupArena"}, {TeamType::kCrossArena, "crossArena"}};

bool lists(const Value& values, const Value& one) {
  return std::ranges::any_of(values.items(), [&](const Value& value) { return value == one; });
}

}  // namespace

const RowKind BattleMatrixRow::kTable = readRows<BattleMatrixRow>("BattleMatrix");

// One match in any list is enough: with {"rarity": [4], "sect": [2]} a hero of rarity 3 and sect 2
// passes. `asks` remembers whether some list had entries, so that a hero without a match is
// refused only when something was asked for. Empty lists ask for nothing.
bool isCanUse(const Hero& hero, const Value& heroCondition) {
  const auto row = hero.getConfig();
  const std::pair<const char*, Value> traits[] = {
      {"rarity", hero.getRareity()}, {"sex", row["Sex"]}, {"sect", row["SectType"]}, {"type", row["Type"]}};
  bool asks = heroCondition["flag"].size() > 0;
  for (const Value& flag : row["Flags"].items())
    if (lists(heroCondition["flag"], flag)) return true;
  for (const auto& [name, trait] : traits) {
    if (lists(heroCondition[name], trait)) return true;
    asks = asks || heroCondition[name].size() > 0;
  }
  return !asks;
}

// The matrix in the player's data comes first for seasonal contests. Without it the type falls
// through to a constant, and if that names no known row, to the layout of the main stages.
const BattleMatrixRow& TeamRules::layout(std::string_view teamType) const {
  ConfigReader& config = _world.config();
  for (const auto& [type, part] : kSeasonal)
    if (type == teamType)
      if (const Value& matrix = _world.get<PlayerSync>().part(part)["matrix"]; matrix.present())
        return config.row<BattleMatrixRow>(matrix.view());
  const char* constant = teamType == TeamType::kElite                 ? "EliteStage_Matrix"
                         : teamType == TeamType::kHard                ? "HardStage_Matrix"
                         : teamType == TeamType::kClubBoss            ? "ClubBoss_Matrix"
                         : teamType == TeamType::kCrossArena          ? "CrossArena_Matrix"
                         : teamType.starts_with(TeamType::kAdventure) ? "Adventure_BattleMatrix"
                                                                      : "Stage_Matrix";
  const auto* row = config.find<BattleMatrixRow>(config.constant(constant).view());
  return row ? *row : config.row<BattleMatrixRow>(config.constant("Stage_Matrix").view());
}

int TeamRules::benchSize(std::string_view teamType) const {
  if (teamType == TeamType::kElite && !SystemKeeper(_world).isUnlock("EliteStage_Substitute")) return 0;
  return layout(teamType).substitution;
}

bool TeamRules::allows(const Team& team, std::string_view teamType) const {
  auto& heroes = _world.get<HeroList>();
  std::set<std::string> seen;
  // `seen` is shared by all calls of this check, so a hero who stands in wave 1 and again in wave
  // 2 or on the bench makes the insert fail. Bench positions have the same limit of 1 to 9 as
  // cells.
  const auto fits = [&](const Team::Places& places) {
    return std::ranges::all_of(places, [&](const auto& place) {
      return place.first >= 1 && place.first <= kMostCells && heroes.hasHero(place.second) &&
             seen.insert(place.second).second;
    });
  };
  if (!std::ranges::all_of(team.getWaves(), fits) || !fits(team.getSupport())) return false;
  // Other kinds of team get their layout with the fight, which checks the team again.
  if (teamType != TeamType::kMain && teamType != TeamType::kElite && teamType != TeamType::kHard) return true;
  const BattleMatrixRow& matrix = layout(teamType);
  // Waves count even when they are empty, so a team with three waves doesn't pass a layout of two.
  if (team.getWaveCount() > matrix.waves()) return false;
  for (int wave = 1; wave <= team.getWaveCount(); ++wave)
    if (team.getOccupiedMemberCount(wave) > matrix.room(wave)) return false;
  return team.getOccupiedSupportCount() <= benchSize(teamType);
}

Team TeamRules::inUse(std::string_view teamType) const {
  auto& book = _world.get<TeamBook>();
  const int waves = layout(teamType).waves();
  // With a layout of three waves, a saved team of two is replaced as a whole, not filled up. A
  // layout of one wave can fall back on the main team instead.
  const Team* saved = book.getTeam(teamType);
  // The saved team may be from a season with fewer waves.
  if (waves > 1 && (!saved || saved->getWaveCount() < waves)) return strongest(teamType);
  // This is a copy, so cutting waves below leaves the saved team alone.
  Team active = book.activeTeam(teamType);
  // The saved team may be from a season with more waves. The heroes of the others are free again.
  if (waves > 0 && active.getWaveCount() > waves)
    active.setWaves({active.getWaves().begin(), active.getWaves().begin() + waves});
  if (saved || teamType == TeamType::kMain) return active;
  // One or two heroes may be enough for the main stages, but hardly for all other fights.
  return isTooWeak(active, teamType) ? strongest(teamType) : active;
}

// The comparison is strict: against a best team of 1,000, a team of 499 is too weak and one of 500
// is not. When both have no combat the answer is false. The bench doesn't count on either side.
bool TeamRules::isTooWeak(const Team& team, const Team& best) const {
  constexpr double kWorthIt = 0.5;
  const CombatSystem combat(_world);
  return combat.combatOf(team) < kWorthIt * combat.combatOf(best);
}

Team TeamRules::forFight(std::string_view teamType) const {
  Team saved = inUse(teamType);
  // An empty team can't fight.
  if (saved.empty()) saved = strongest(teamType);
  const BattleMatrixRow& matrix = layout(teamType);
  auto& heroes = _world.get<HeroList>();
  // Heroes who aren't owned rank below all others with -1, so they are the first to go when a wave
  // is too full.
  const auto combat = [&](const auto& place) {
    const Hero* hero = heroes.getHeroById(place.second);
    return hero ? hero->getCombat() : -1;
  };
  // Removes the weakest hero until the rest fit; those who stay keep their cells. For room 2 and
  // combats of 300, 100 and 500, the hero with 100 leaves.
  const auto fitted = [&](Team::Places places, std::int64_t room) {
    while (static_cast<std::int64_t>(places.size()) > room)
      places.erase(
          std::ranges::min_element(places, [&](const auto& a, const auto& b) { return combat(a) < combat(b); }));
    return places;
  };
  std::vector<Team::Places> waves;
  for (std::size_t wave = 0; wave < std::min(saved.getWaves().size(), matrix.martrix.size()); ++wave)
    waves.push_back(fitted(saved.getWaves()[wave], matrix.martrix[wave]));
  Team team;
  team.setWaves(std::move(waves));
  team.setSupport(fitted(saved.getSupport(), benchSize(teamType)));
  // The team may be from a season without a bench, also when its player is away.
  if (defends(teamType) && team.getSupport().empty())
    team.setSupport(strongest(BattleMatrixRow(), benchSize(teamType), team).getSupport());
  return team;
}

bool TeamRules::defends(std::string_view teamType) {
  return std::any_of(std::begin(kSeasonal), std::end(kSeasonal),
                     [&](const auto& contest) { return contest.first == teamType; });
}

// inUse keeps a saved team however weak it is. Here the team is measured after the cut, whether it
// was saved or not.
Team TeamRules::forDefence(std::string_view teamType) const {
  const Team team = forFight(teamType);
  return isTooWeak(team, teamType) ? strongest(teamType) : team;
}

bool TeamRules::isCanEmbattle(std::string_view teamType, std::string_view matrixId, const Value& heroCondition) const {
  const BattleMatrixRow& matrix = matrixId.empty() ? layout(teamType) : _world.config().row<BattleMatrixRow>(matrixId);
  const Team team = inUse(teamType);
  // A layout named by `matrixId` brings its own bench size, without the unlock check that
  // benchSize makes. The team still comes from `teamType`.
  const int benchRoom = matrixId.empty() ? benchSize(teamType) : matrix.substitution;
  bool room = team.getOccupiedSupportCount() < benchRoom;
  // A wave that the team doesn't have counts as 0 heroes, so it has room if the layout gives it
  // any.
  for (int wave = 1; wave <= matrix.waves(); ++wave)
    room = room || team.getOccupiedMemberCount(wave) < matrix.room(wave);
  const auto& heroes = _world.get<HeroList>().getHeros();
  return room && std::ranges::any_of(heroes, [&](const auto& hero) {
           return !team.isInTeam(hero.first) && isCanUse(*hero.second, heroCondition);
         });
}

// Cells are numbered in ranks of three, with 1 to 3 in front. On six cells a guard tries 1 to 6 in
// order and others try 4, 5, 6, 1, 2, 3; on nine cells others try 4 to 9 before 1 to 3.
int TeamRules::freeCell(const Team::Places& taken, int cells, bool guard) {
  constexpr int kLanes = 3;
  const int ranks = cells / kLanes;
  for (int i = 0; i < ranks; ++i) {
    const int rank = guard ? i : (i + 1) % ranks;
    for (int cell = rank * kLanes + 1; cell <= (rank + 1) * kLanes; ++cell)
      if (!taken.contains(cell)) return cell;
  }
  return 0;
}

Team TeamRules::strongest(std::string_view teamType) const {
  return strongest(layout(teamType), benchSize(teamType), {}, teamType == TeamType::kHard);
}

Team TeamRules::strongest(const BattleMatrixRow& layout, int benchSize, const Team& without, bool evenly) const {
  std::vector<const Hero*> heroes;
  for (const auto& [id, hero] : _world.get<HeroList>().getHeros())
    if (!without.isInTeam(id)) heroes.push_back(hero.get());
  // A stable sort keeps heroes of equal combat in the order of HeroList, so the same heroes give
  // the same team.
  std::ranges::stable_sort(heroes, [](const Hero* a, const Hero* b) { return a->getCombat() > b->getCombat(); });

  struct Wave {
    int room;
    double combat = 0;
    std::vector<const Hero*> heroes = {};
  };
  std::vector<Wave> chosen;
  for (const int room : layout.martrix) chosen.push_back({room});
  // `next` runs on from the waves to the bench. A layout without waves takes nobody here, so the
  // bench starts with the strongest hero; forFight uses that to fill an empty bench.
  auto next = heroes.begin();
  for (; next != heroes.end(); ++next) {
    Wave* to = nullptr;
    // Without `evenly` the first wave with room wins, so waves fill one after another. With it the
    // weakest wave with room gets the next hero: combats 9, 7, 5 and 4 in two waves of two become
    // 9 + 4 and 7 + 5, instead of 9 + 7 and 5 + 4.
    for (Wave& wave : chosen)
      if (wave.room > 0 && (!to || (evenly && wave.combat < to->combat))) to = &wave;
    if (!to) break;
    to->heroes.push_back(*next);
    to->combat += (*next)->getCombat();
    --to->room;
  }

  std::vector<Team::Places> waves;
  for (const Wave& wave : chosen) {
    Team::Places places;
    // Tanks are placed in a first pass, while the front is still free. One tank and two others on
    // six cells get cells 1, 4 and 5.
    for (const bool guards : {true, false})
      for (const Hero* hero : wave.heroes)
        if ((hero->getType() == HeroType::kTank) == guards)
          places[freeCell(places, layout.battleField, guards)] = hero->getId();
    waves.push_back(std::move(places));
  }
  Team::Places bench;
  while (next != heroes.end() && static_cast<int>(bench.size()) < benchSize)
    bench[static_cast<int>(bench.size()) + 1] = (*next++)->getId();
  Team team;
  team.setWaves(std::move(waves));
  team.setSupport(std::move(bench));
  return team;
}

}  // namespace qel
