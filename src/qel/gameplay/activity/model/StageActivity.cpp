/*
 * Applies the chosen extra rules of a fight to its team, combat power and score, matching a choice
 * to its rule by the place in the list.
 */
#include "qel/gameplay/activity/model/StageActivity.h"

#include "legs/World.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"

namespace qel {

Team StageActivity::teamFor(const Value& choose) const {
  const TeamRules rules(_world);
  BattleMatrixRow layout = rules.layout(TeamType::kMain);
  for (std::size_t rule = 0; rule < getExtra().size(); ++rule)
    if (isChosen(choose, rule) && getExtra().at(rule)["type"].view() == "heroes")
      layout.martrix = {getExtra().at(rule)["value"].asInt()};
  const Team main = rules.inUse(TeamType::kMain);
  // A player with fewer heroes than places can't fill them all: with 5 places and 3 heroes, 3
  // members make a full team. A main team that is too large for the layout fails the comparison
  // too and is replaced.
  const int most = std::min(layout.places(), static_cast<int>(_world.get<HeroList>().getHeros().size()));
  return main.getOccupiedMemberCount() == most ? main : rules.strongest(layout, layout.substitution);
}

// Several such rules multiply: 10 and 20 percent raise 1000 to 1320.
double StageActivity::powerFor(const Value& choose, double usual) const {
  for (std::size_t rule = 0; rule < getExtra().size(); ++rule)
    if (isChosen(choose, rule) && getExtra().at(rule)["type"].view() == "skill")
      usual *= 1 + getExtra().at(rule)["value"].number() / 100;
  return usual;
}

// A base score of 100 with two chosen rules at 20 each gives 140.
int StageActivity::scoreFor(const Value& choose) const {
  std::int64_t score = getActivityConfig()["score"].integer();
  for (std::size_t rule = 0; rule < getExtra().size(); ++rule)
    if (isChosen(choose, rule)) score += getExtraScore();
  return static_cast<int>(score);
}

}  // namespace qel
