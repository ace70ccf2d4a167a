/*
 * Answers questions about the club arena from two sources: the themes that the server sent, and
 * the config tables with prices, limits and hero conditions. clubArenaTeam joins the parts, using
 * isAllowedIn to sort out heroes before TeamRules picks from the others.
 */
#include "qel/gameplay/club/model/ClubArena.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"

namespace qel {

const ClubArenaThemeRecord* ClubArena::getThemeById(std::string_view id) const {
  const auto found = std::ranges::find_if(themes, [&](const auto& theme) { return theme.id == id; });
  // The pointer leads into `themes`, so it must not be kept once that list is replaced.
  return found == themes.end() ? nullptr : &*found;
}

const ClubArenaThemeRecord* ClubArena::best() const {
  // On a tie the earlier theme wins: gains 0, 30, 30 give the second theme, and all 0 give the
  // first.
  const auto found = std::ranges::max_element(themes, [](const auto& a, const auto& b) { return a.gain < b.gain; });
  return found == themes.end() ? nullptr : &*found;
}

const RowKind ClubArenaThemeRow::kTable = readRows<ClubArenaThemeRow>("ClubArenaTheme");

const Value& priceOfClubArenaTry(World& world, int bought) {
  // The list counts from 0, so the first purchase of the day, with `bought` 0, costs its first
  // entry.
  return world.config().constant("ClubArena_BuyCost").at(static_cast<std::size_t>(bought));
}

int membersForClubArena(World& world) { return world.config().constant("ClubArena_League")["members"].asInt(); }

bool isAllowedIn(World& world, const ClubArenaThemeRow& theme, std::string_view heroId) {
  const auto hero = world.config().row<"HeroBase">(heroId);
  // Every column must match, but one matching value is enough for each. A theme without conditions
  // admits all heroes, while a column with an empty list admits none.
  for (const auto& [field, allowed] : theme.heroCondition.members())
    if (std::ranges::none_of(allowed.items(),
                             [&, name = field](const Value& one) { return one == hero.record()[name]; }))
      return false;
  return true;
}

Team clubArenaTeam(World& world, const ClubArenaThemeRow& theme, const std::vector<std::string>& chosen) {
  // Heroes who can't be in the team, because the theme excludes them or they were not chosen.
  Team::Places home;
  // An empty `chosen` sets no limit. The excluded heroes get the places 1, 2, 3 and so on.
  for (const auto& [id, hero] : world.get<HeroList>().getHeros())
    if (!isAllowedIn(world, theme, id) || (!chosen.empty() && std::ranges::find(chosen, id) == chosen.end()))
      home[static_cast<int>(home.size()) + 1] = id;
  Team without;
  without.setSupport(std::move(home));
  const BattleMatrixRow& layout = world.config().row<BattleMatrixRow>(theme.battleMatrix);
  return TeamRules(world).strongest(layout, layout.substitution, without);
}

}  // namespace qel
