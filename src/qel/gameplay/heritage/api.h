#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/View.h"

namespace qel {

class World;

/// The mask halls, three to a page.
struct OpenHeritage {
  // On to the tasks of the halls.
  bool enterActivityView = false;
  FIELDS(enterActivityView)
};
inline constexpr View<OpenHeritage> kHeritageMainView{"HeritageMainView"};

/// One hall: its masks, its skill, and what they give.
struct OpenHall {
  std::string hallId;
  FIELDS(hallId)
};
inline constexpr View<OpenHall> kHeritageHallView{"HeritageHallView"};

/// Which skills of the halls a team can bring into play, and who in it counts for them.
struct HeritageTeam {
  struct Row {
    std::string hallId, flag;
    bool active = false;
    // Enough heroes of the team have the flag.
    bool numEngouh = false;
  };
  std::vector<Row> list;
  std::vector<std::string> heroes;
  /// Whether a hero has a flag, for modes whose heroes go by other names.
  std::function<bool(const std::string& heroId, const std::string& flag)> hasFlag = {};
};
inline constexpr Popup<HeritageTeam> kHeritageTeamActiveTipView{"HeritageTeamActiveTipView"};
/// What all halls that are open do for these heroes.
HeritageTeam heritageTeam(World& world, std::vector<std::string> heroes);

}  // namespace qel
