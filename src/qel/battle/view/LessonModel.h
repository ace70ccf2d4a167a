#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "qel/battle/controller/BattleLogic.h"
#include "qel/battle/core/BattleRecorder.h"
#include "qel/battle/core/LessonRecords.h"
#include "qel/battle/view/BattleModel.h"

namespace qel {

/// What a lesson asks for now, as the guide line has told.
class LessonModel {
 public:
  enum class Status : std::uint8_t { Coming, Expected, Done, Missed };
  struct Step {
    record::Exercise exercise;
    Status status = Status::Coming;
    // Battle time at which the step became expected.
    double since = 0;
    /// The share of the step's time that is left; 1 without a limit.
    double timeLeft(double time) const;
  };

  /// False for an event that is no lesson's.
  bool apply(const RecordedEvent& event, double time);

  const std::vector<Step>& steps() const { return _steps; }
  const std::string& text() const { return _text; }
  /// The whole fight follows a script: neither time nor health decide.
  bool isScript() const { return _isScript; }
  /// The script will still ask the player for something.
  bool asksMore() const { return _asksMore; }
  /// A script or a lesson tells the player what to do.
  bool teaches() const { return _isScript || !_steps.empty(); }
  /// Whether time has to go on for the lesson. The battle waits only while the player can do what the lesson asks for,
  /// and has no time limit for that.
  bool needsTime(const BattleModel& battle, std::string_view player) const;
  /// The player can do nothing for the lesson now: it waits for more energy, or for the rival.
  bool asksToWait() const;
  /// The lesson asks for a unique skill, which therefore doesn't wait until the cards are played.
  bool wantsUniqueSkill() const { return _isScript || asksFor("UniqueSkill"); }
  /// The lesson asks for an exercise of this type now.
  bool asksFor(std::string_view type) const;
  /// Grows with every change.
  int version() const { return _version; }

 private:
  Step* find(std::string_view id);
  std::vector<Step> _steps;
  std::string _text;
  int _version = 0;
  bool _isScript = false;
  bool _asksMore = false;
};

/// Whether an operation is what the exercise asks for.
bool fulfils(const record::Exercise& exercise, const BattleInput& input, const BattleModel& battle);

/// What the player should touch for an exercise: a fighter and one of its cards, "unique", or nothing for the fighter
/// itself. Empty while nothing fits.
struct LessonCue {
  std::string fighter, control;
  bool operator==(const LessonCue&) const = default;
};
LessonCue cueFor(const record::Exercise& exercise, const BattleModel& battle, std::string_view player);

}  // namespace qel
