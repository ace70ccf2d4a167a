/*
 * Fills the four panels of a player's last teams from getFinalTeam, whose numbers 1 to 4 pick the
 * panel; a number without a team leaves its panel untouched.
 */
#include "qel/gameplay/ruxfight/view/RuxFightFinalPlayInfoMediator.h"

#include <utility>

namespace qel {

void RuxFightFinalPlayInfoMediator::enterWithData(const ShowRuxPlayer& data) {
  showPlayer(data);
  const std::map<int, RuxTeam> teams = data.ruxPlayer.getFinalTeam();
  for (const auto& [number, name] :
       {std::pair(1, "four"), std::pair(2, "half"), std::pair(3, "final"), std::pair(4, "substitute")})
    if (const auto team = teams.find(number); team != teams.end())
      fillTeam(child("main." + std::string(name)), team->second, number == 4);
}

}  // namespace qel
