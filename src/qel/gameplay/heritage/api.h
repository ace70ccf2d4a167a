#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/View.h"

namespace qel {

class World;

/// The mask halls, three to a page.
struct OpenHeritage {
  // Also opens the popup with the halls' tasks.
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

/// Which skills of the halls help a team. Each skill helps the heroes who have its flag.
struct HeritageTeam {
  struct Row {
    std::string hallId, flag;
    // Whether the skill is learnt and helps a hero of the team.
    bool active = false;
    // Whether a hero of the team has a flag of the skill.
    bool numEngouh = false;
  };
  std::vector<Row> list;
  std::vector<std::string> heroes;
  /// Tells whether a hero has a flag, for modes with hero ids of their own; when empty, hasHeritageFlag is asked.
  std::function<bool(const std::string& heroId, const std::string& flag)> hasFlag = {};
};
inline constexpr Popup<HeritageTeam> kHeritageTeamActiveTipView{"HeritageTeamActiveTipView"};
/// What the skills of all open halls do for these heroes.
HeritageTeam heritageTeam(World& world, std::vector<std::string> heroes);

}  // namespace qel
