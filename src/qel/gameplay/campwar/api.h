#pragma once

#include "qel/base/View.h"

namespace qel {

class World;

/// On Mondays nobody marches: prizes are paid, and armies and inventions made ready.
bool isCampWarDark(World& world);

inline constexpr View<> kCampWarSingleMainView{"campWarSingleMainView"};
/// Who marches in which army.
struct CampWarTeam {
  int team = 1;
  FIELDS(team)
};
inline constexpr View<CampWarTeam> kCampWarTeamView{"campWarTeamView"};
inline constexpr View<> kCampWarTechPersonView{"campWarTechPersonView"};

}  // namespace qel
