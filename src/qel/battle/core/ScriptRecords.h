#pragma once

#include "qel/battle/core/skill/SkillRecords.h"

/// Events of scripted battles, such as prologues and lessons, for the battle scene. The simulation writes none of them.
namespace qel::record {

// --- where a fighter stands
/// The fighter runs to a place on the ground: `x` from the centre line, `y` the depth.
struct MoveWithDur {
  static constexpr const char* kName = "MoveWithDur";
  struct Ground {
    double x = 0, y = 0;
    FIELDS(x, y)
  };
  Ground pos;
  double dur = 0;
  FIELDS(pos, dur)
};
/// Puts the fighter at the centre of the field or back at its own place.
struct Teleport {
  static constexpr const char* kName = "Teleport";
  enum Style { Center = 1, Initial = 2 };
  int style = 0;
  FIELDS(style)
};
/// Puts the fighter on a cell. Positive cells belong to side A, negative ones to side B.
struct SetRelPos {
  static constexpr const char* kName = "SetRelPos";
  int cellId = 0;
  FIELDS(cellId)
};
/// Turns the figure: with `forward` 1 towards the enemy, with -1 away from it.
struct SetForward {
  static constexpr const char* kName = "SetForward";
  int forward = 1;
  FIELDS(forward)
};

// --- what a fighter does
struct DoUnitAct {
  static constexpr const char* kName = "DoUnitAct";
  std::string act;
  // How often the animation plays; -1 repeats it without end.
  int loop = 1;
  FIELDS(act, loop)
};
/// The same as Speak, for scripted battles.
struct PopBubble : Speak {
  static constexpr const char* kName = "PopBubble";
};
struct PopEmote : Emote {
  static constexpr const char* kName = "PopEmote";
};
/// Shows a clip beside the fighter's figure until RmEffect names it.
struct AddEffect {
  static constexpr const char* kName = "AddEffect";
  // `zorder` "behind" puts the clip behind the figure, any other value in front.
  std::string animName, name, zorder;
  MoveWithDur::Ground offset;
  double scaleX = 1;
  // 1 removes the clip after it has played once.
  int time = 0;
  FIELDS(animName, name, zorder, offset, scaleX, time)
};
struct RmEffect {
  static constexpr const char* kName = "RmEffect";
  std::string name;
  FIELDS(name)
};
/// Rewards that fall out of a beaten enemy.
struct Drop {
  static constexpr const char* kName = "Drop";
  struct Item {
    std::string type;
    int count = 1;
    FIELDS(type, count)
  };
  std::vector<Item> items;
  FIELDS(items)
};

/// What a scripted skill does to other fighters. Each entry of `evts` is a list: the fighter's id, the name of an
/// event, the event's data.
struct ActEfft {
  static constexpr const char* kName = "ActEfft";
  RunId act = 0;
  std::vector<Value> evts;
  FIELDS(act, evts)
};

// --- how a fighter leaves
/// Removes the fighter.
QEL_RECORD_WITHOUT_DATA(RmUnit);
/// Removes only the fighter's cards.
QEL_RECORD_WITHOUT_DATA(RmUnitCard);
// The same as RmUnitCard.
QEL_RECORD_WITHOUT_DATA(SCWReset);
/// Removes one card of the fighter.
struct RmSCard {
  static constexpr const char* kName = "RmSCard";
  std::string id;
  FIELDS(id)
};

// --- a player's combo
// The player's combo begins, and with EndComboCD it ends.
QEL_RECORD_WITHOUT_DATA(StartComboCD);
QEL_RECORD_WITHOUT_DATA(EndComboCD);

// --- on the guide line
/// Plays the tutorial `fileName`, which may point at a card. The battle waits for it.
struct StartGuide {
  static constexpr const char* kName = "StartGuide";
  std::string fileName;
  // What the tutorial points at: "card", "next" (a card that continues the combo with perfect timing) or "unique" (the
  // unique skill). Empty for what the tutorial names itself.
  std::string style;
  // Prototype of the hero whose card or skill is meant; empty for any.
  std::string hero;
  // Sent to the statistics when the player does as the tutorial says.
  std::string statisticPoint;
  FIELDS(fileName, style, hero, statisticPoint)
};
/// Plays a story. The battle waits for it.
struct StartStory {
  static constexpr const char* kName = "StartStory";
  std::string story;
  // The battle ends with the story.
  bool enterLogin = false;
  FIELDS(story, enterLogin)
};

}  // namespace qel::record
