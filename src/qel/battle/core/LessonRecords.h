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
  double timeout = 0;   // milliseconds; 0 for none
  std::string type;     // "SkillCard", "UniqueSkill", "BreakCombo", "HeroCard", "SwitchTarget"
  std::string fighter;  // whose; empty for anybody's
  double cost = 0;      // of a skill card, in thousandths; 0 for any
  bool gold = false;    // a skill card that has to be played while the combo's bar is on gold
  std::string icon;     // whose head shows
  std::vector<int> cells;
  FIELDS(id, timeout, type, fighter, cost, icon, cells, gold)
};
struct ShowExercises {
  static constexpr const char* kName = "ShowExercises";
  std::vector<Exercise> exercises;  // none hides them
  std::string text;                 // a key: what they come to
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
  std::string reason;  // of a miss: "timeout", "gold" (not on it), "other" (played), "ended" (the combo, too soon)
  FIELDS(id, done, reason)
};

}  // namespace qel::record
