/*
 * Follows a lesson through the recorded events and works out what the player can do for it.
 * apply() changes the steps, which the questions about time and waiting then read. cueFor()
 * searches the battle for something to touch and checks each candidate operation with fulfils().
 * needsTime() relies on that search: once there is a cue for a step without a limit, time may
 * stand still. The exercises have to be shown before they can be expected or ended, because those
 * events find their step by its id.
 */
#include "qel/battle/view/LessonModel.h"

#include <algorithm>
#include <cmath>

#include "qel/battle/extensions/PracticeBattle.h"
#include "qel/battle/view/BattleControls.h"

namespace qel {

namespace {

// Milliseconds from seeing a sign to touching it.
constexpr double kReaction = 250;

}  // namespace

// With `since` 1000 and a timeout of 4000, 0.75 is left at time 2000. From 5000 on it stays 0.
double LessonModel::Step::timeLeft(double time) const {
  return exercise.timeout > 0 ? std::clamp(1 - (time - since) / exercise.timeout, 0.0, 1.0) : 1;
}

// A single step that the player can do at leisure is enough to make this false. A script without
// steps needs time throughout.
bool LessonModel::needsTime(const BattleModel& battle, std::string_view player) const {
  return teaches() && std::ranges::none_of(_steps, [&](const Step& step) {
           record::Exercise asked = step.exercise;
           // Timing doesn't matter here: a player who has missed the perfect zone is told so with the next card.
           asked.perfect = false;
           return step.status == Status::Expected && asked.timeout <= 0 && asked.type != "BreakCombo" &&
                  !cueFor(asked, battle, player).fighter.empty();
         });
}

// Also true when all steps are done or missed, but not without any steps. An expected BreakCombo
// doesn't count as something to do.
bool LessonModel::asksToWait() const {
  return !_steps.empty() && std::ranges::none_of(_steps, [](const Step& step) {
    return step.status == Status::Expected && step.exercise.type != "BreakCombo";
  });
}

bool LessonModel::asksFor(std::string_view type) const {
  return std::ranges::any_of(
      _steps, [&](const Step& step) { return step.status == Status::Expected && step.exercise.type == type; });
}

LessonModel::Step* LessonModel::find(std::string_view id) {
  const auto found = std::ranges::find_if(_steps, [&](const Step& step) { return step.exercise.id == id; });
  return found == _steps.end() ? nullptr : &*found;
}

bool LessonModel::apply(const RecordedEvent& event, double time) {
  if (const auto* show = event.as<record::ShowExercises>()) {
    // New exercises replace the old ones, and all of them begin as Coming. An empty list ends the
    // lesson, unless a script is running.
    _steps.clear();
    for (const record::Exercise& exercise : show->exercises) _steps.push_back({exercise});
    _text = show->text;
  } else if (const auto* expect = event.as<record::ExpectExercise>()) {
    if (Step* step = find(expect->id)) {
      // A step that is expected again starts over with its full time, even if it was done or
      // missed before.
      step->status = Status::Expected;
      step->since = time;
    }
  } else if (const auto* end = event.as<record::EndExercise>()) {
    Step* step = find(end->id);
    // Only an expected step can end, so a second end event doesn't change the first outcome.
    if (step && step->status == Status::Expected) step->status = end->done ? Status::Done : Status::Missed;
  } else if (event.name() == "Prologue") {
    // Nothing sets this back, so the model stays a script's for as long as it lives.
    _isScript = true;
    _asksMore = event.data().boolean();
  } else {
    // After a wrong move only a text is shown: the exercises stay as they are.
    return event.name() == record::WrongMove::kName;
  }
  ++_version;
  return true;
}

bool fulfils(const record::Exercise& exercise, const BattleInput& input, const BattleModel& battle) {
  if (!isAskedFor(input, exercise)) return false;
  const BattleRoleModel* role = battle.role(input.actor);
  if (exercise.type == "SkillCard") {
    // Without a cost any card that isAskedFor() accepts will do, even if the actor isn't known.
    // With a cost the actor must be there to look up the card.
    if (exercise.cost <= 0 || !role) return exercise.cost <= 0;
    return std::ranges::any_of(role->cards(), [&](const BattleRoleModel::Card& card) {
      // The exercise gives its cost in thousandths: 3000 asks for a card that costs 3 now, not for
      // one that usually does.
      return card.id == input.id && costNow(*role, card) * 1000 == static_cast<int>(exercise.cost);
    });
  }
  if (input.op != BattleOp::kExertUniqueSkill) return true;
  const BattlePlayerModel* acting = battle.comboPlayer();
  // For any type but UniqueSkill, a unique skill counts only as an interruption, while the other
  // side's combo runs.
  return role && role->uniqueReady() && (exercise.type == "UniqueSkill" || (acting && acting->id != role->owner));
}

LessonCue cueFor(const record::Exercise& exercise, const BattleModel& battle, std::string_view player) {
  const BattlePlayerModel* own = battle.player(player);
  if (!own) return {};
  const BattlePlayerModel* acting = battle.comboPlayer();
  // During the rival's combo a unique skill would be an interruption, which these two types don't
  // ask for. Cues for other types may still come.
  if (acting && acting != own && (exercise.type == "SkillCard" || exercise.type == "UniqueSkill")) return {};
  // With `perfect` the cue comes only for the perfect zone, and a little early, because the finger needs a moment.
  if (exercise.perfect && gradeAt(battle, *own, battle.time) != ComboGrade::Perfect &&
      gradeAt(battle, *own, battle.time + kReaction) != ComboGrade::Perfect)
    return {};
  // Fighters who are still playing a skill come last.
  std::vector<const BattleRoleModel*> roles;
  for (const BattleRoleModel& role : battle.roles())
    if (role.standing()) roles.push_back(&role);
  // The partition is stable, so among idle fighters the first in the battle's order gets the cue.
  std::stable_partition(roles.begin(), roles.end(),
                        [](const BattleRoleModel* role) { return role->runningSkills == 0; });
  for (const BattleRoleModel* candidate : roles) {
    const BattleRoleModel& role = *candidate;
    const auto fits = [&](const BattleInput& input) { return fulfils(exercise, input, battle); };
    if (exercise.type == "SwitchTarget") {
      // The target is an enemy, touched directly, so the cue names no control.
      if (role.owner != player && fits({.op = BattleOp::kSwitchTarget, .cell = role.cell})) return {role.id, ""};
    } else if (role.owner == player && exercise.type == "SkillCard") {
      for (const BattleRoleModel::Card& card : role.cards())
        if (isPlayable(whyNotCard(battle, *own, role, card)) &&
            fits({.op = BattleOp::kExertSkill, .actor = role.id, .id = card.id}))
          return {role.id, card.id};
    } else if (role.owner == player && exercise.type != "HeroCard") {
      // For an interruption there is a cue only in the moments in which it is possible.
      if (isPlayable(whyNotUnique(battle, *own, role)) && fits({.op = BattleOp::kExertUniqueSkill, .actor = role.id}))
        return {role.id, "unique"};
    }
  }
  // The loop above gives no cue for this type, because called heroes aren't on the field yet. The
  // cue therefore carries the id of the card, and an exercise without a fighter accepts the first
  // card that has an id.
  if (exercise.type == "HeroCard" && whyNotHero(battle, *own) == WhyNot::Nothing)
    for (const record::HeroCard& card : own->heroCards)
      if (!card.id.empty() && (exercise.fighter.empty() || exercise.fighter == card.id)) return {card.id, "hero"};
  return {};
}

}  // namespace qel
