/*
 * Makes one row for each unlocked hall, telling whether its skill suits the given heroes and is
 * learnt.
 */
#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"
#include "qel/gameplay/heritage/api.h"

namespace qel {

HeritageTeam heritageTeam(World& world, std::vector<std::string> heroes) {
  HeritageTeam team{.heroes = std::move(heroes)};
  for (const auto& hall : world.get<HeritageHallList>().getHalls()) {
    if (hall->getStatus() != HeritageHallState::kUnLock) continue;
    const HeritageHallSkill& skill = hall->getSkill();
    const std::vector<std::string> flags = skill.getTag();
    const bool anybody = skill.helpsAnyOf(team.heroes);
    // A skill at level 0 that suits a hero gives active false and numEngouh true.
    team.list.push_back({hall->getId(), flags.empty() ? "" : flags.front(), skill.getLevel() > 0 && anybody, anybody});
  }
  return team;
}

}  // namespace qel
