#pragma once

#include "qel/base/View.h"

namespace qel {

class World;

/// True on Mondays, when no army can march: last week's prizes are paid, and players prepare their armies and techs.
bool isCampWarRestDay(World& world);

inline constexpr View<> kCampWarSingleMainView{"campWarSingleMainView"};
/// The number of the army whose heroes the player places.
struct CampWarTeam {
  int team = 1;
  FIELDS(team)
};
inline constexpr View<CampWarTeam> kCampWarTeamView{"campWarTeamView"};
inline constexpr View<> kCampWarTechPersonView{"campWarTechPersonView"};

}  // namespace qel
