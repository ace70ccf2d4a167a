#pragma once

#include <string>
#include <vector>

#include "common/Fields.h"

/// What a lesson asks of the player: events on the guide line ("$GUIDE") of a battle's record. The battle scene shows
/// them; the lesson's logic decides which inputs fulfil an exercise.
namespace qel::record {

/// One step of a lesson.
struct Exercise {
  std::string id;
  // Milliseconds that the player has for the exercise; 0 for no limit.
  double timeout = 0;
  // "SkillCard", "UniqueSkill", "BreakCombo", "HeroCard", "SwitchTarget"
  std::string type;
  // Id of the fighter that has to act; empty for any.
  std::string fighter;
  // Energy that the skill card has to cost, 1000 a point; 0 for any.
  double cost = 0;
  // The skill card has to be tapped with perfect timing.
  bool perfect = false;
  // Whose portrait the exercise shows; empty for a picture of its type.
  std::string icon;
  // For "SwitchTarget": the enemy cells that count.
  std::vector<int> cells;
  template <class F>
  void fields(F& f) {
    f("id", id), f("timeout", timeout), f("type", type), f("fighter", fighter), f("cost", cost), f("icon", icon);
    f("cells", cells), f("gold", perfect);
  }
};
struct ShowExercises {
  static constexpr const char* kName = "ShowExercises";
  // An empty list hides the exercises.
  std::vector<Exercise> exercises;
  // Key of the text that says what the exercises are about.
  std::string text;
  FIELDS(exercises, text)
};
/// The player may fulfil this exercise from now on.
struct ExpectExercise {
  static constexpr const char* kName = "ExpectExercise";
  std::string id;
  FIELDS(id)
};
struct EndExercise {
  static constexpr const char* kName = "EndExercise";
  std::string id;
  bool done = false;
  // Why the exercise was missed: "timeout", "other" (something else was played) or "ended" (the combo ended too soon).
  std::string reason;
  FIELDS(id, done, reason)
};
/// The player did something else than the lesson asks for. If that fails the exercise, EndExercise follows.
struct WrongMove {
  static constexpr const char* kName = "WrongMove";
  // What was due: the type of an exercise, "Gold" for a card that should have had perfect timing, "Light" while energy
  // is lacking, or "Nothing" between two tries.
  std::string due;
  FIELDS(due)
};

}  // namespace qel::record
