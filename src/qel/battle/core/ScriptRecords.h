#pragma once

#include "qel/battle/core/skill/SkillRecords.h"

/// What scripted battles, such as prologues and lessons, tell the scene beyond what a fight does. No simulation writes
/// any of it.
namespace qel::record {

// --- where a fighter stands
/// Runs to a place on the ground: x from the centre line, y the depth.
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
struct Teleport {
  static constexpr const char* kName = "Teleport";
  enum Style { Center = 1, Initial = 2 };
  int style = 0;
  FIELDS(style)
};
/// To a cell: positive ones belong to side 1, negative ones to the other.
struct SetRelPos {
  static constexpr const char* kName = "SetRelPos";
  int cellId = 0;
  FIELDS(cellId)
};
/// -1 turns its back to the enemy.
struct SetForward {
  static constexpr const char* kName = "SetForward";
  int forward = 1;
  FIELDS(forward)
};

// --- what it does
struct DoUnitAct {
  static constexpr const char* kName = "DoUnitAct";
  std::string act;
  // So many times; -1 without end
  int loop = 1;
  FIELDS(act, loop)
};
/// At once, also while other words wait.
struct PopBubble : Speak {
  static constexpr const char* kName = "PopBubble";
};
struct PopEmote : Emote {
  static constexpr const char* kName = "PopEmote";
};
/// A clip beside the fighter's figure, until it is removed by its name.
struct AddEffect {
  static constexpr const char* kName = "AddEffect";
  // "behind" or in front.
  std::string animName, name, zorder;
  MoveWithDur::Ground offset;
  double scaleX = 1;
  // 1: goes after playing once.
  int time = 0;
  FIELDS(animName, name, zorder, offset, scaleX, time)
};
struct RmEffect {
  static constexpr const char* kName = "RmEffect";
  std::string name;
  FIELDS(name)
};
/// What falls out of a beaten enemy.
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

/// What a skill does to others: lists of a fighter, the name of an event of its line, and that event's data.
struct ActEfft {
  static constexpr const char* kName = "ActEfft";
  WorkId act = 0;
  std::vector<Value> evts;
  FIELDS(act, evts)
};

// --- how it goes
QEL_RECORD_WITHOUT_DATA(RmUnit);
/// Its cards only.
QEL_RECORD_WITHOUT_DATA(RmUnitCard);
QEL_RECORD_WITHOUT_DATA(SCWReset);
struct RmSCard {
  static constexpr const char* kName = "RmSCard";
  std::string id;
  FIELDS(id)
};

// --- a player's combo
QEL_RECORD_WITHOUT_DATA(StartComboCD);
QEL_RECORD_WITHOUT_DATA(EndComboCD);

// --- on the guide line
/// A prompt: a tutorial of that name, which points at something of the battle. The battle waits for it.
struct StartGuide {
  static constexpr const char* kName = "StartGuide";
  std::string fileName;
  // "card" and "unique" point at those of the hero; others at what the tutorial names itself.
  std::string style;
  // Its prototype; empty for anybody's.
  std::string hero;
  // Counted when the player does as it says.
  std::string statisticPoint;
  FIELDS(fileName, style, hero, statisticPoint)
};
/// A story, for which the battle waits.
struct StartStory {
  static constexpr const char* kName = "StartStory";
  std::string story;
  // The battle ends with it.
  bool enterLogin = false;
  FIELDS(story, enterLogin)
};

}  // namespace qel::record
