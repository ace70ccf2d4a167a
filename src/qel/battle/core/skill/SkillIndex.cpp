/*
 * Turns the functions of the skill files into named definitions, which the skill runtime runs. On
 * first use, shared() calls one function per skill file; these register definitions and get a
 * SkillFamily for further changes. The family edits the definitions in place through pointers and
 * often addresses an action as the first or the last, so the order of chained calls matters.
 * Actions with a trigger or a schedule are kept apart from those that a fighter uses, among which
 * entry() chooses.
 */
#include "qel/battle/core/skill/SkillIndex.h"

#include <stdexcept>

#include "common/Number.h"

namespace qel {

// One line for each file in src/skills, written by CMake: SKILLS(H002Brenic)
#define SKILLS(file) void define##file(SkillIndex& skills);
#include "skills.inc"
#undef SKILLS

namespace {

/// Steps for a skill that a fighter uses: its runs are always Casts.
std::function<Steps(Run&)> casting(const CastSteps& play) {
  // The cast is unchecked. SkillRuntime::start() and beginAnew() make Casts, so actions built here
  // have to be run through them.
  return [play](Run& run) { return play(static_cast<Cast&>(run)); };
}

/// Turns a reaction into steps that are over at once.
std::function<Steps(Run&)> reacting(const React& react) {
  return [react](Run& run) {
    react(static_cast<Reaction&>(run));
    return Steps();
  };
}

SkillAction mainAction(double duration, const CastSteps& play) {
  SkillAction action;
  action.name = "main";
  action.play = casting(play);
  action.duration = duration;
  action.runs = true;
  return action;
}

}  // namespace

std::optional<double> Schedule::next(double after) const {
  // The list may be in any order, since the smallest later moment is searched: {5000, 2000} gives
  // 5000 after 2000.
  if (interval <= 0) {
    std::optional<double> first;
    for (const double moment : moments)
      if (moment > after && (!first || moment < *first)) first = moment;
    return first;
  }
  if (start > after) return start;
  // With start 1000 and interval 500, the time 1700 gives 1 full round and so 1500, which is not
  // later; the answer is 2000.
  const double rounds = floorFixed((after - start) / interval);
  double following = start + interval * rounds;
  // Rounding may have led to the moment `after` itself or one before it.
  if (following <= after) following = start + interval * (rounds + 1);
  return following <= ending ? std::optional(following) : std::nullopt;
}

const SkillAction* SkillDefinition::entry(std::string_view figureState) const {
  // An action for the current state wins wherever it stands in the list. Otherwise the first one
  // without a state is taken, also for a state that no action names.
  const SkillAction* usual = nullptr;
  for (const SkillAction& action : actions) {
    if (action.trigger || action.schedule) continue;
    if (!figureState.empty() && action.state == figureState) return &action;
    if (action.state.empty() && !usual) usual = &action;
  }
  return usual;
}

void SkillFamily::play(double duration, const CastSteps& play) {
  for (SkillDefinition* definition : _definitions) definition->actions.push_back(mainAction(duration, play));
}

SkillFamily& SkillFamily::cutIn(const std::string& text, std::optional<Form> form) {
  // The form must match exactly, so kAwakened leaves out kAwakenedDebut, while awakenedDuration()
  // changes both. In families from card(), unique() and one(), front() is the main action, because
  // it is added first.
  for (SkillDefinition* definition : _definitions)
    if (!form || definition->form == *form) definition->actions.front().cutIn = text;
  return *this;
}

SkillFamily& SkillFamily::opensDuringCutIn(std::optional<Form> form) {
  // back() is whatever was added last: after entryPoint() this is the entry for that state, no
  // longer the main action.
  for (SkillDefinition* definition : _definitions)
    if (!form || definition->form == *form) definition->actions.back().opensDuringCutIn = true;
  return *this;
}

SkillFamily& SkillFamily::inPlace() {
  for (SkillDefinition* definition : _definitions) definition->actions.front().runs = false;
  return *this;
}

SkillFamily& SkillFamily::synchronized() {
  for (SkillDefinition* definition : _definitions) definition->actions.front().synchronized = true;
  return *this;
}

SkillFamily& SkillFamily::levelZeroDuration(double milliseconds) {
  for (SkillDefinition* definition : _definitions)
    if (definition->form.levelZero) definition->actions.front().duration = milliseconds;
  return *this;
}

SkillFamily& SkillFamily::awakenedDuration(double milliseconds) {
  for (SkillDefinition* definition : _definitions)
    if (definition->form.awakened) definition->actions.front().duration = milliseconds;
  return *this;
}

SkillFamily& SkillFamily::entryPoint(const std::string& state, double duration, const CastSteps& play,
                                     const std::string& cutIn) {
  for (SkillDefinition* definition : _definitions) {
    SkillAction action = mainAction(duration, play);
    action.name = "main:" + state;
    action.state = state;
    // Not taken over from the main action: without a text here, this entry has no cut-in even in a
    // family made by unique().
    action.cutIn = cutIn;
    definition->actions.push_back(std::move(action));
  }
  return *this;
}

SkillFamily& SkillFamily::triggeredBy(Trigger trigger, const React& react) {
  for (SkillDefinition* definition : _definitions)
    if (!definition->form.levelZero) addReaction(*definition, trigger, react);
  return *this;
}

SkillFamily& SkillFamily::ownSkillsOnly() {
  for (SkillDefinition* definition : _definitions)
    for (SkillAction& action : definition->actions) action.ownSkillsOnly = action.trigger.has_value();
  return *this;
}

SkillFamily& SkillFamily::awakenedTriggeredBy(Trigger trigger, const React& react) {
  for (SkillDefinition* definition : _definitions)
    if (definition->form.awakened) addReaction(*definition, trigger, react);
  return *this;
}

void SkillFamily::addReaction(SkillDefinition& definition, Trigger trigger, const React& react) {
  SkillAction action;
  // The number is the count of actions so far: a reaction added to a lone main action is
  // "passive1", the first one of a passive() skill "passive0".
  action.name = "passive" + std::to_string(definition.actions.size());
  action.play = reacting(react);
  action.trigger = trigger;
  definition.actions.push_back(std::move(action));
}

SkillIndex& SkillIndex::shared() {
  static SkillIndex index = [] {
    SkillIndex skills;
#define SKILLS(file) skills._file = #file, define##file(skills);
#include "skills.inc"
#undef SKILLS
    skills._file.clear();
    // Moving a std::map keeps its nodes in place, so the pointers in _byName stay valid. A copy
    // would leave them pointing into the old index.
    return skills;
  }();
  return index;
}

const SkillDefinition* SkillIndex::find(std::string_view name) const {
  const auto found = _byName.find(name);
  return found == _byName.end() ? nullptr : found->second;
}

SkillDefinition& SkillIndex::define(const std::string& name, Form form) {
  const auto [place, added] = _definitions.try_emplace(name, SkillDefinition{name, _file, form, {}});
  if (!added) throw std::logic_error("Skill \"" + name + "\" is defined twice");
  // The view refers to the key inside the map, not to the caller's string, and map nodes stay put
  // when more skills are added.
  _byName[place->first] = &place->second;
  return place->second;
}

SkillFamily SkillIndex::one(const std::string& name, double duration, const CastSteps& play, Form form) {
  SkillDefinition& definition = define(name, form);
  definition.actions.push_back(mainAction(duration, play));
  return SkillFamily({&definition});
}

SkillFamily SkillIndex::card(const std::string& name, double duration, const CastSteps& play) {
  SkillFamily family({&define(name, kPlain), &define(name + "_ZERO", kLevelZero)});
  family.play(duration, play);
  return family;
}

SkillFamily SkillIndex::unique(const std::string& name, double duration, const CastSteps& play) {
  SkillFamily family({&define(name, kPlain), &define(name + "_Awaken", kAwakened), &define(name + "_Debut", kDebut),
                      &define(name + "_AwakenDebut", kAwakenedDebut), &define(name + "_ZERO", kLevelZero)});
  family.play(duration, play);
  return family.cutIn("1#" + name);
}

SkillFamily SkillIndex::effect(const std::string& name, const RunSteps& play) {
  SkillDefinition& definition = define(name, kPlain);
  SkillAction action;
  action.name = "main";
  // Not wrapped by casting(), because an effect gets a plain Run. `runs` stays false, which
  // runEffect() demands.
  action.play = play;
  definition.actions.push_back(std::move(action));
  return SkillFamily({&definition});
}

SkillFamily SkillIndex::passive(const std::string& name, Trigger trigger, const React& react) {
  return SkillFamily({&define(name, kPlain)}).triggeredBy(trigger, react);
}

SkillFamily SkillIndex::timed(const std::string& name, const Schedule& schedule, const React& react) {
  SkillDefinition& definition = define(name, kPlain);
  SkillAction action;
  action.name = "passive";
  action.play = reacting(react);
  action.schedule = schedule;
  definition.actions.push_back(std::move(action));
  return SkillFamily({&definition});
}

}  // namespace qel
