#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/develop/HeritageSystem.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallModel.h"
#include "qel/gameplay/heritage/api.h"

namespace qel {

class Node;

// The other views of the mask halls. Nobody else opens them.

/// A place in a hall.
struct HallSlot {
  std::string hallId, slotId;
  FIELDS(hallId, slotId)
};
// Chooses its mask
inline constexpr View<HallSlot> kHeritageHeroListView{"HeritageHeroListView"};
// Tells of the one that hangs there.
inline constexpr Popup<HallSlot> kHeritageInfoTipView{"HeritageInfoTipView"};
// How the hall's skill grows.
inline constexpr Popup<HallSlot> kHeritageSkillTipView{"HeritageSkillTipView"};
// Raises that skill
inline constexpr Popup<OpenHall> kHeritageBoundTipView{"HeritageBoundTipView"};
inline constexpr Popup<> kHeritageHelpTipView{"HeritageHelpTipView"};

struct HeritageTasks {
  std::vector<HeritageTask> list;
};
inline constexpr Popup<HeritageTasks> kHeritageActivityTipView{"HeritageActivityTipView"};

/// A hero's head in the middle of a node.
void showFace(Node& place, const std::string& heroId);
/// Night masks are blue.
void paintMask(Node& face, const HeritageHero* mask);
/// The house that a hall stands in; elder halls wear the same masks.
std::string hallMask(const HeritageHallModel& hall);
/// "Day Mask", or that the hook is empty.
std::string maskKind(World& world, const HeritageHero* mask);

}  // namespace qel
