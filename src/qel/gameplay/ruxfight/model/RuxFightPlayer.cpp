/*
 * Turns what the server sent about a player into teams that views can look up by number.
 * synchronize ignores data that is not a map, and both team getters then read formInfos by its
 * numeric keys.
 */
#include "qel/gameplay/ruxfight/model/RuxFightPlayer.h"

#include <algorithm>
#include <cstdlib>
#include <numeric>

#include "common/Fields.h"
#include "qel/gameplay/ruxfight/model/RuxFightPlan.h"

namespace qel {

void RuxFightPlayer::synchronize(const Value& data) {
  if (data.isMap()) fields::read(data, *this);
}

double RuxFightPlayer::getTotalCombat() const { return std::accumulate(combats.begin(), combats.end(), 0.0); }

std::map<int, RuxTeam> RuxFightPlayer::getFirstTeam() const {
  std::map<int, RuxTeam> teams;
  // atoi gives 0 for a key that is no number, so the lower bound drops it.
  for (const auto& [key, team] : formInfos)
    if (const int round = std::atoi(key.c_str()); round >= 1 && round <= RuxFightPlan::kFristMatchMaxRound)
      teams[round] = team;
  return teams;
}

std::map<int, RuxTeam> RuxFightPlayer::getFinalTeam() const {
  constexpr std::size_t kTeams = 4, kSize = 3;
  std::map<int, RuxTeam> teams;
  if (isTop8)
    for (std::size_t first = 0; first < std::min(heroes.size(), kTeams * kSize); first += kSize) {
      // Seven heroes make first run through 0, 3 and 6: teams 1 to 3, the last with one hero.
      RuxTeam& team = teams[static_cast<int>(first / kSize) + 1];
      for (std::size_t i = first; i < std::min(first + kSize, heroes.size()); ++i) {
        team.heroes.push_back(heroes[i]);
        if (i < combats.size()) team.combats.push_back(combats[i]);
      }
    }
  constexpr int kFirst = RuxFightPlan::kFristMatchMaxRound;
  // These entries replace teams cut from the flat list: key "12" becomes team 2.
  for (const auto& [key, team] : formInfos)
    if (const int round = std::atoi(key.c_str()); round > kFirst && round <= kFirst + static_cast<int>(kTeams))
      teams[round - kFirst] = team;
  return teams;
}

}  // namespace qel
