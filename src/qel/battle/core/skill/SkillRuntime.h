#pragma once

#include "qel/battle/core/BattleSkillSystem.h"
#include "qel/battle/core/skill/BattleSkill.h"

namespace qel {

/// Runs the skills of one battle, and starts those that react to events.
class SkillRuntime : public BattleSkillSystem {
 public:
  explicit SkillRuntime(BattleContext& battle) : battle(battle) {}
  ~SkillRuntime() override;

  void buildSkills(Unit& unit) override;
  void buildEnvironment(int side, const std::vector<SkillData>& skills) override;
  void clearTriggers(Unit& unit) override;
  RunId start(SkillUse use) override;
  void stop(RunId runId, const char* reason) override;
  void stopActionsOf(Unit& unit, const char* reason) override;
  void retargetSkills(const Unit& fallen) override;
  void trigger(Trigger trigger, const TriggerData& data) override;
  void runEffect(std::string_view definition, const Value& args, Unit& actor) override;
  double duration(const Unit& actor, SkillKind kind) const override;
  bool isIdle() const override;
  double idleSince() const override { return _idleSince; }

  BattleContext& battle;

 private:
  friend class Run;
  /// An action that waits for a trigger or a battle time. `unit` is null for skills that belong to the stage or a whole
  /// side: the first living fighter of that side acts for them.
  struct Listener {
    Unit* unit;
    int side;
    std::shared_ptr<BattleSkill> skill;
    const SkillAction* action;
    BattleTimers::Id timer = 0;
  };

  void listen(Unit* unit, int side, const std::shared_ptr<BattleSkill>& skill);
  void schedule(const std::shared_ptr<Listener>& listener, double after);
  /// Null when nobody is left who could act for the side.
  Unit* actorOf(const Listener& listener) const;
  void react(const Listener& listener, std::shared_ptr<const Reaction::Event> event);
  /// Runs a reaction or an effect, unless it has to wait for another effect of its fighter.
  void actAtOnce(const std::shared_ptr<Run>& run);
  /// Whether an effect has to wait for another one of its fighter.
  bool isLocked(const Run& run) const;
  void begin(const std::shared_ptr<Run>& run, Unit* target);
  /// Starts the run's steps. Returns for how many milliseconds the actor is busy; 0 when unknown.
  double startSteps(Run& run, Unit* target);
  /// Starts the skill again from its first step, with another target.
  void beginAnew(const std::shared_ptr<Run>& run, Unit& target);
  /// Ends a run that has had no effect yet, so that its price is given back.
  void drop(Run& run);
  /// Lets the actor and the target leave the field, which they can't while the run keeps its actor busy.
  void releaseUnits(Run& run);
  /// Ends the time for which the run keeps its actor busy.
  void freeActor(Run& run, const char* reason);
  /// Makes `unit` use one of its skills, because the skill run `from` asks for it.
  void startOtherSkill(Run& from, Unit& unit, SkillKind kind, Unit* target);
  void endIfDone(Run& run);
  void finish(Run& run, bool completed, const char* reason);
  /// Stops all runs in which the fighter is the actor or the target, but not the run `except`.
  void stopRunsAround(const Unit& unit, const Run& except);
  Unit* anyTargetFor(const Unit& unit) const;

  std::vector<std::shared_ptr<Run>> _runs;
  // Synchronized effects that wait until another one of the same fighter is over.
  std::vector<std::shared_ptr<Run>> _locked;
  using Listeners = std::vector<std::shared_ptr<Listener>>;
  // The waiting actions for each trigger.
  std::array<Listeners, static_cast<std::size_t>(Trigger::Count)> _listeners;
  Listeners _scheduled;
  double _idleSince = 0;
};

}  // namespace qel
