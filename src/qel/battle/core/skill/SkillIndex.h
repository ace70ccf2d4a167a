#pragma once

#include <limits>
#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "qel/battle/core/skill/Run.h"

namespace qel {

/// Which version of a skill runs: that of level 0, of an awakened hero, of one that is called in during the battle.
struct Form {
  bool levelZero = false, awakened = false, debut = false;
  bool operator==(const Form&) const = default;
};
inline constexpr Form kPlain{};
inline constexpr Form kLevelZero{.levelZero = true};
inline constexpr Form kAwakened{.awakened = true};
inline constexpr Form kDebut{.debut = true};
inline constexpr Form kAwakenedDebut{.awakened = true, .debut = true};

/// The skill holds its actor until nothing of it is pending.
inline constexpr double kUntilDone = -1;

/// Moments of battle time: those of a list, or `start` and every `interval` after it up to `ending`.
struct Schedule {
  std::vector<double> moments;
  double start = 0, interval = 0;
  double ending = std::numeric_limits<double>::infinity();
  /// The first one later than that.
  std::optional<double> next(double after) const;
};

/// One thing that a skill does: when it is used, when its owner has another form, or when something happens.
struct SkillAction {
  std::string name;
  std::function<Steps(Run&)> play;
  // Milliseconds that it holds its actor after the run, or kUntilDone.
  double duration = 0;
  // To a target first.
  bool runs = false;
  // "1#SK_H002_A4": the kind of cut-in, and the skill whose portrait it shows.
  std::string cutIn;
  bool opensDuringCutIn = false;
  // Of effects
  bool synchronized = false;
  // The figure state in which it stands for "main"
  std::string state;
  std::optional<Trigger> trigger;
  // Of what the trigger tells.
  bool ownSkillsOnly = false;
  std::optional<Schedule> schedule;
};

struct SkillDefinition {
  std::string name;
  // "H002Brenic", where it stands in src/skills.
  std::string file;
  Form form;
  std::vector<SkillAction> actions;

  /// What runs when a fighter in that figure state uses the skill; null for skills that only react.
  const SkillAction* entry(std::string_view figureState) const;
};

/// What a definition runs. It may carry data, so that a family of skills is one function and a table: the definition,
/// and with it whatever a lambda has captured, outlives every battle.
using CastSteps = std::function<Steps(Cast&)>;
using RunSteps = std::function<Steps(Run&)>;
using React = std::function<void(Reaction&)>;

/// The versions of one skill that were defined together. Its words change some or all of them.
class SkillFamily {
 public:
  explicit SkillFamily(std::vector<SkillDefinition*> definitions) : _definitions(std::move(definitions)) {}

  SkillFamily& cutIn(const std::string& text, std::optional<Form> form = {});
  /// What was told last, of the skill itself or of another state, begins its run at once.
  SkillFamily& opensDuringCutIn(std::optional<Form> form = {});
  /// Acts where it stands, without a run to its target.
  SkillFamily& inPlace();
  SkillFamily& levelZeroDuration(double milliseconds);
  SkillFamily& awakenedDuration(double milliseconds);
  /// What it does instead while its owner is in that figure state.
  SkillFamily& entryPoint(const std::string& state, double duration, const CastSteps& play,
                          const std::string& cutIn = "");
  /// Of effects that take time: a fighter has one of them at once, the next waits until it is over.
  SkillFamily& synchronized();
  /// From level 1 on.
  SkillFamily& triggeredBy(Trigger trigger, const React& react);
  /// All that it answers to so far counts only when its owner is the one who acts.
  SkillFamily& ownSkillsOnly();
  SkillFamily& onEntering(const React& react) { return triggeredBy(Trigger::SelfEnter, react); }
  SkillFamily& awakenedTriggeredBy(Trigger trigger, const React& react);

 private:
  friend class SkillIndex;
  void play(double duration, const CastSteps& play);
  static void addReaction(SkillDefinition& definition, Trigger trigger, const React& react);

  std::vector<SkillDefinition*> _definitions;
};

/// All skills by name. A record of the table "Skill" says which one it runs, and with which numbers.
class SkillIndex {
 public:
  /// Every file in src/skills has a function that defines its skills here. Two of one name throw.
  static const SkillIndex& instance() { return shared(); }
  /// The same, for tests that bring skills of their own.
  static SkillIndex& shared();

  const SkillDefinition* find(std::string_view name) const;
  const std::map<std::string, SkillDefinition, std::less<>>& all() const { return _definitions; }

  /// NAME and NAME_ZERO.
  SkillFamily card(const std::string& name, double duration, const CastSteps& play);
  /// NAME, NAME_Awaken, NAME_Debut, NAME_AwakenDebut and NAME_ZERO, all with the cut-in "1#NAME".
  SkillFamily unique(const std::string& name, double duration, const CastSteps& play);
  SkillFamily one(const std::string& name, double duration, const CastSteps& play, Form form = kPlain);
  /// Needs no target and runs nowhere.
  SkillFamily effect(const std::string& name, const RunSteps& play);
  /// Only reacts.
  SkillFamily passive(const std::string& name, Trigger trigger, const React& react);
  SkillFamily timed(const std::string& name, const Schedule& schedule, const React& react);

 private:
  SkillDefinition& define(const std::string& name, Form form);

  std::map<std::string, SkillDefinition, std::less<>> _definitions;
  // Every fight asks for dozens.
  std::unordered_map<std::string_view, const SkillDefinition*> _byName;
  // Whose function defines now.
  std::string _file;
};

}  // namespace qel
