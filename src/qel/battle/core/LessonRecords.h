#pragma once

#include <string>
#include <vector>

#include "common/Fields.h"

/// What a lesson asks of the player, on the guide line of a battle's record ("$GUIDE"). The scene shows it, the
/// lesson decides what fulfils it.
namespace qel::record {

/// One step of a lesson.
struct Exercise {
  std::string id;
  // Milliseconds; 0 for none.
  double timeout = 0;
  // "SkillCard", "UniqueSkill", "BreakCombo", "HeroCard", "SwitchTarget"
  std::string type;
  // Whose; empty for anybody's.
  std::string fighter;
  // Of a skill card, in thousandths; 0 for any.
  double cost = 0;
  // A skill card that has to be played while the combo's bar is on gold.
  bool gold = false;
  // Whose head shows
  std::string icon;
  std::vector<int> cells;
  FIELDS(id, timeout, type, fighter, cost, icon, cells, gold)
};
struct ShowExercises {
  static constexpr const char* kName = "ShowExercises";
  // None hides them
  std::vector<Exercise> exercises;
  // A key: what they come to.
  std::string text;
  FIELDS(exercises, text)
};
struct ExpectExercise {
  static constexpr const char* kName = "ExpectExercise";
  std::string id;
  FIELDS(id)
};
struct EndExercise {
  static constexpr const char* kName = "EndExercise";
  std::string id;
  bool done = false;
  // Of a miss: "timeout", "other" (played), "ended" (the combo, too soon).
  std::string reason;
  FIELDS(id, done, reason)
};
/// The player did something else than the lesson asks for, whether or not that spoils it.
struct WrongMove {
  static constexpr const char* kName = "WrongMove";
  // What was due: an exercise's type, "Gold" for a card that was played beside it, "Light" while there is too little,
  // or "Nothing" between two tries.
  std::string due;
  FIELDS(due)
};

}  // namespace qel::record
