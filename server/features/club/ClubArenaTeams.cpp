/*
 * Turns a player's stored choice of heroes, or a neighbour's generated world, into the team that
 * battles take. The choice is filtered each time it is read, and choose() uses the same filter to
 * decide what may be stored. When no hero of the choice is left, clubArenaTeam() picks the team
 * from the theme alone. Combat strength is read from the finished battle data, and is kept in
 * memory for neighbours.
 */
#include "server/features/club/ClubArenaTeams.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "qel/gameplay/club/model/ClubArena.h"
#include "qel/gameplay/club/model/ClubArenaThemeRow.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "server/core/Server.h"
#include "server/features/club/ClubDays.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

std::string teamPath(const std::string& theme) { return "player.playerClubArena.teams." + theme; }

/// The heroes whom a player has chosen for a theme, without those whom it doesn't allow, and without those for whom the
/// team has no place.
std::vector<std::string> heroesOf(World& world, const std::string& theme, const Value& chosen) {
  const ClubArenaThemeRow& row = world.config().row<ClubArenaThemeRow>(theme);
  const BattleMatrixRow& layout = world.config().row<BattleMatrixRow>(row.battleMatrix);
  const auto room = static_cast<std::size_t>(layout.room() + layout.substitution);
  std::vector<std::string> heroes;
  // Keeps the player's order. A hero is dropped if the team is full, if the player doesn't own
  // him, if the theme refuses him or if he is already in the list.
  for (const Value& hero : chosen.items())
    if (const std::string id = hero.text(); heroes.size() < room && world.get<HeroList>().getHeroById(id) &&
                                            isAllowedIn(world, row, id) &&
                                            std::ranges::find(heroes, id) == heroes.end())
      heroes.push_back(id);
  return heroes;
}

}  // namespace

Value ClubArenaTeams::teamOf(std::string_view roleId, const std::string& theme, bool defends) const {
  const ClubArenaThemeRow& row = _server.world().config().row<ClubArenaThemeRow>(theme);
  const BattleMatrixRow& layout = _server.world().config().row<BattleMatrixRow>(row.battleMatrix);
  PlayerData* person = Neighbours::isNeighbour(roleId) ? nullptr : _server.player(roleId);
  const auto neighbourWorld =
      person ? nullptr : _server.get<Neighbours>().worldOf(roleId, layout.places() + layout.substitution);
  // Neither a player nor a neighbour has this id, so the answer is an empty Value.
  if (!person && !neighbourWorld) return {};
  World& world = person ? person->world() : *neighbourWorld;
  const std::vector<std::string> chosen =
      person ? heroesOf(world, theme, person->at(teamPath(theme))) : std::vector<std::string>();
  Team team = clubArenaTeam(world, row, chosen);
  // With an empty choice the team is already the strongest, so there is nothing to compare.
  if (defends && !chosen.empty())
    if (Team best = clubArenaTeam(world, row); TeamRules(world).isTooWeak(team, best)) team = std::move(best);
  return battlePlayerData(world, team, GameEnvType::kClubArena);
}

double ClubArenaTeams::strengthOf(const std::string& roleId, const std::string& theme) {
  if (!Neighbours::isNeighbour(roleId)) return teamOf(roleId, theme, true)["combat"].number();
  const std::int64_t today = clubToday(_server);
  // The first call on a new game day drops the numbers of the day before.
  if (std::exchange(_strengthsOf, today) != today) _strengths.clear();
  const auto [known, isNew] = _strengths.emplace(theme + "." + roleId, 0);
  // Only a key that was not there yet needs the costly team.
  if (isNew) known->second = teamOf(roleId, theme)["combat"].number();
  return known->second;
}

bool ClubArenaTeams::choose(PlayerData& player, const std::string& theme,
                            const std::vector<std::string>& heroes) const {
  const Value chosen = writeFields(heroes);
  // The filter leaves out whatever doesn't fit, so any difference means that a hero was refused.
  // For example, a list with the same hero twice comes back shorter. Nothing is stored then.
  if (heroes.empty() || heroesOf(player.world(), theme, chosen) != heroes) return false;
  player.set(teamPath(theme), chosen);
  return true;
}

}  // namespace qel
