#pragma once

#include <limits>
#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "qel/battle/core/skill/Run.h"

namespace qel {

/// The version of a skill. Skills have simpler versions for level 0 (`levelZero`), stronger ones for awakened heroes,
/// and some for heroes who enter by a hero card (`debut`).
struct Form {
  bool levelZero = false, awakened = false, debut = false;
  bool operator==(const Form&) const = default;
};
inline constexpr Form kPlain{};
inline constexpr Form kLevelZero{.levelZero = true};
inline constexpr Form kAwakened{.awakened = true};
inline constexpr Form kDebut{.debut = true};
inline constexpr Form kAwakenedDebut{.awakened = true, .debut = true};

/// As a duration: the actor is busy until nothing of the skill is pending.
inline constexpr double kUntilDone = -1;

/// Moments of battle time: those of a list, or `start` and every `interval` after it up to `ending`.
struct Schedule {
  std::vector<double> moments;
  double start = 0, interval = 0;
  double ending = std::numeric_limits<double>::infinity();
  /// The first moment after that time.
  std::optional<double> next(double after) const;
};

/// One thing that a skill does: when a fighter uses it, when its owner has another form, or in reaction to an event.
struct SkillAction {
  std::string name;
  // What happens, step by step.
  std::function<Steps(Run&)> play;
  // Milliseconds for which the actor is busy after the run to its target, or kUntilDone.
  double duration = 0;
  // True when the actor runs to a target first.
  bool runs = false;
  // "1#SK_H002_A4": the kind of cut-in, and the skill whose portrait it shows. Empty for none.
  std::string cutIn;
  // The skill starts with its cut-in instead of after it.
  bool opensDuringCutIn = false;
  // Set by SkillFamily::synchronized().
  bool synchronized = false;
  // The figure state in which this action takes the place of the usual one; empty for the usual one.
  std::string state;
  // The event that starts the action; none for an action that a fighter uses.
  std::optional<Trigger> trigger;
  // The action reacts only to events in which the skill's owner acts.
  bool ownSkillsOnly = false;
  // The battle times at which the action starts by itself.
  std::optional<Schedule> schedule;
};

struct SkillDefinition {
  std::string name;
  // The name of the file in src/skills that defines the skill: "H002Brenic".
  std::string file;
  Form form;
  std::vector<SkillAction> actions;

  /// What runs when a fighter in that figure state uses the skill; null for skills that only react.
  const SkillAction* entry(std::string_view figureState) const;
};

/// The functions that definitions run. They may be lambdas that have captured data, because a definition outlives every
/// battle.
using CastSteps = std::function<Steps(Cast&)>;
using RunSteps = std::function<Steps(Run&)>;
using React = std::function<void(Reaction&)>;

/// The versions of one skill that were defined together. Its functions add something to some or all of them.
class SkillFamily {
 public:
  explicit SkillFamily(std::vector<SkillDefinition*> definitions) : _definitions(std::move(definitions)) {}

  // Sets SkillAction::cutIn for the version `form`, or for all.
  SkillFamily& cutIn(const std::string& text, std::optional<Form> form = {});
  /// The action that was defined last starts together with its cut-in instead of after it.
  SkillFamily& opensDuringCutIn(std::optional<Form> form = {});
  /// The actor stays where it stands, without a run to its target.
  SkillFamily& inPlace();
  SkillFamily& levelZeroDuration(double milliseconds);
  SkillFamily& awakenedDuration(double milliseconds);
  /// What the skill does instead while its owner is in that figure state.
  SkillFamily& entryPoint(const std::string& state, double duration, const CastSteps& play,
                          const std::string& cutIn = "");
  /// For effects that take time: a fighter runs only one synchronized effect at once, and the next one waits until that
  /// is over.
  SkillFamily& synchronized();
  /// Adds a reaction to all versions except that of level 0.
  SkillFamily& triggeredBy(Trigger trigger, const React& react);
  /// All reactions that were added so far react only to events in which the skill's owner acts.
  SkillFamily& ownSkillsOnly();
  SkillFamily& onEntering(const React& react) { return triggeredBy(Trigger::SelfEnter, react); }
  SkillFamily& awakenedTriggeredBy(Trigger trigger, const React& react);

 private:
  friend class SkillIndex;
  void play(double duration, const CastSteps& play);
  static void addReaction(SkillDefinition& definition, Trigger trigger, const React& react);

  std::vector<SkillDefinition*> _definitions;
};

/// All skill definitions by name. A row of the table "Skill" names the definition that it runs, and gives it numbers.
class SkillIndex {
 public:
  /// Every file in src/skills has a function that defines its skills here. Two skills of one name throw.
  static const SkillIndex& instance() { return shared(); }
  /// Like instance(), for tests that add skills of their own.
  static SkillIndex& shared();

  const SkillDefinition* find(std::string_view name) const;
  const std::map<std::string, SkillDefinition, std::less<>>& all() const { return _definitions; }

  /// Defines NAME and NAME_ZERO, the version for level 0.
  SkillFamily card(const std::string& name, double duration, const CastSteps& play);
  /// Defines NAME, NAME_Awaken, NAME_Debut, NAME_AwakenDebut and NAME_ZERO, all with the cut-in "1#NAME".
  SkillFamily unique(const std::string& name, double duration, const CastSteps& play);
  /// Defines only NAME.
  SkillFamily one(const std::string& name, double duration, const CastSteps& play, Form form = kPlain);
  /// Defines an effect, such as that of a combo recipe: it needs no target, and its actor doesn't run.
  SkillFamily effect(const std::string& name, const RunSteps& play);
  /// Defines a skill that only reacts to an event.
  SkillFamily passive(const std::string& name, Trigger trigger, const React& react);
  /// Defines a skill that acts by itself at certain battle times.
  SkillFamily timed(const std::string& name, const Schedule& schedule, const React& react);

 private:
  SkillDefinition& define(const std::string& name, Form form);

  std::map<std::string, SkillDefinition, std::less<>> _definitions;
  // For quick searches, because every battle looks up dozens of skills.
  std::unordered_map<std::string_view, const SkillDefinition*> _byName;
  // The name of the file whose skills are being defined now.
  std::string _file;
};

}  // namespace qel
