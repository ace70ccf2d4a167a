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
  template <class F>
  void fields(F& f) {
    f("id", id), f("timeout", timeout), f("type", type), f("fighter", fighter), f("cost", cost), f("icon", icon);
    f("cells", cells), f("gold", gold);
  }
};
struct ShowExercises {
  static constexpr const char* kName = "ShowExercises";
  std::vector<Exercise> exercises;  // none hides them
  std::string text;                 // a key: what they come to
  template <class F>
  void fields(F& f) {
    f("exercises", exercises), f("text", text);
  }
};
struct ExpectExercise {
  static constexpr const char* kName = "ExpectExercise";
  std::string id;
  template <class F>
  void fields(F& f) {
    f("id", id);
  }
};
struct EndExercise {
  static constexpr const char* kName = "EndExercise";
  std::string id;
  bool done = false;
  std::string reason;  // of a miss: "timeout", "gold" (not on it), "other" (played), "ended" (the combo, too soon)
  template <class F>
  void fields(F& f) {
    f("id", id), f("done", done), f("reason", reason);
  }
};

}  // namespace qel::record
