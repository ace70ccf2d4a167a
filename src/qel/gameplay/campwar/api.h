#pragma once

#include "qel/base/View.h"

namespace qel {

inline constexpr View<> kCampWarSingleMainView{"campWarSingleMainView"};
/// Who marches in which army.
struct CampWarTeam {
  int team = 1;
  FIELDS(team)
};
inline constexpr View<CampWarTeam> kCampWarTeamView{"campWarTeamView"};
inline constexpr View<> kCampWarTechPersonView{"campWarTechPersonView"};

}  // namespace qel
