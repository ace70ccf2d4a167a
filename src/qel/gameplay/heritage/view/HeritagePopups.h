#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/develop/HeritageSystem.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallModel.h"
#include "qel/gameplay/heritage/api.h"

namespace qel {

class Node;

// The other screens and popups of the mask halls. No other feature opens them.

/// A slot for a mask in a hall.
struct HallSlot {
  std::string hallId, slotId;
  FIELDS(hallId, slotId)
};
// Chooses the mask for a slot.
inline constexpr View<HallSlot> kHeritageHeroListView{"HeritageHeroListView"};
// Shows the mask in a slot.
inline constexpr Popup<HallSlot> kHeritageInfoTipView{"HeritageInfoTipView"};
// Shows what the hall's skill does at each level.
inline constexpr Popup<HallSlot> kHeritageSkillTipView{"HeritageSkillTipView"};
// Unlocks and raises the hall's skill.
inline constexpr Popup<OpenHall> kHeritageBoundTipView{"HeritageBoundTipView"};
inline constexpr Popup<> kHeritageHelpTipView{"HeritageHelpTipView"};

struct HeritageTasks {
  std::vector<HeritageTask> list;
};
inline constexpr Popup<HeritageTasks> kHeritageActivityTipView{"HeritageActivityTipView"};

/// Puts a hero's portrait into the middle of a node.
void showFace(Node& place, const std::string& heroId);
/// Gives a face the colour of its mask: blue for night masks. `mask` may be null.
void paintMask(Node& face, const HeritageHero* mask);
/// The picture of a hall. There are four, so every fourth hall has the same.
std::string hallPicture(const HeritageHallModel& hall);
/// The kind of a mask, such as "Day Mask". For null, a text that says that the slot is empty.
std::string maskKind(World& world, const HeritageHero* mask);

}  // namespace qel
