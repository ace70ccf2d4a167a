#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "qel/battle/core/BattleSkillSystem.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/core/skill/Selector.h"
#include "qel/battle/core/skill/SkillRecords.h"
#include "qel/battle/core/skill/SkillWords.h"
#include "qel/battle/core/skill/Steps.h"

namespace qel {

class SkillRuntime;
struct SkillAction;

/// One run of a skill, and all that a skill can do. Every word acts at once unless it takes a delay; "1 draw" is one
/// number from the battle's generator, and their order is part of a skill.
class Run : public std::enable_shared_from_this<Run> {
 public:
  Run(SkillRuntime& runtime, std::shared_ptr<const BattleSkill> skill, const SkillAction& action, Unit& actor,
      WorkId id);
  virtual ~Run();

  Unit& actor;

  // --- time
  struct Moment {
    Run& run;
    double time;
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<>) const { run.wakeAt(time); }
    void await_resume() const {}
  };
  /// So many milliseconds after the actor has arrived at its target; for skills without a run, after their start.
  Moment at(double milliseconds) { return {*this, _arrival + milliseconds}; }
  Moment after(double milliseconds) { return {*this, now() + milliseconds}; }
  /// Since the fight began.
  double battleTime() const;
  bool againstEnvironment() const;

  // --- the skill itself
  bool levelZero() const;
  bool awakened() const;
  bool debut() const;
  int level() const;
  /// A number of the skill's record.
  double factor(std::string_view name, double fallback) const;
  double chance(double fallback) const { return factor("chance", fallback); }
  double flair(double fallback) const { return factor("flair", fallback); }
  const DamageFactor& damageFactor() const;

  // --- fighters, in cell order
  std::vector<Unit*> friends() const;  // the actor is one of them
  std::vector<Unit*> friends(const Selector& which) const;
  std::vector<Unit*> enemies() const;
  std::vector<Unit*> enemies(const Selector& which) const;
  std::vector<Unit*> everybody() const;
  std::vector<Unit*> firstEnemyRow() const;  // that holds anybody
  std::vector<Unit*> lastEnemyRow() const;
  Selector inBackRow() const;
  /// Up to `count` of them. 1 draw for each.
  std::vector<Unit*> pick(int count, std::vector<Unit*> from);

  // --- chance
  /// 1 draw, also for 0 and 1.
  bool test(double chance);
  /// From `low` to `high`, both included. 1 draw.
  int random(int low, int high);
  /// Whether an effect of that chance gets past what the fighter has against such effects. 1 draw.
  bool affects(const Unit& unit, double chance) { return test(chanceOn(unit, chance)); }
  double chanceOn(const Unit& unit, double chance) const;
  /// Whether the actor manages something that nobody resists. 1 draw.
  bool manages(double chance);

  // --- numbers
  UnitSnapshot snapshot(const Unit& unit) const { return UnitSnapshot(unit); }
  /// Potential breaks by place from 1, and how many there are.
  bool hasBreak(int place) const;
  int countBreaks() const;

  // --- damage and healing
  /// What the actor does to that fighter as both are now. 2 draws: critical, blocked.
  Damage strike(const Unit& unit);
  Damage strike(const UnitSnapshot& self, const UnitSnapshot& enemy) { return strike(self, enemy, damageFactor()); }
  Damage strike(const UnitSnapshot& self, const UnitSnapshot& enemy, const DamageFactor& factor);
  void hit(Unit& unit, const Damage& damage);
  void hits(Unit& unit, const Damage& damage, const Hits& hits);
  void heal(Unit& unit, double amount);
  /// By the skill's `cureFactor`.
  double recovery(const UnitSnapshot& healer, const UnitSnapshot& healee, RecoveryFactor fallback) const;

  // --- rage, energy and cards
  void giveRage(Unit& unit, double amount);
  void takeRage(Unit& unit, double amount);
  /// Whole points that the actor's player has.
  double energy() const;
  /// To the actor's player; 1000 a point.
  void giveEnergy(double amount, double delay = 0);
  /// From that fighter's player.
  void takeEnergy(Unit& unit, double amount);
  /// The fighter's card of that place, from 1, stands ready again. Nothing when it has no such card.
  void renewCard(Unit& unit, int place);

  // --- buffs
  void buff(BattleEntity& target, const BuffWords& words, std::initializer_list<EffectWord> effects);
  /// On the player of that fighter.
  void buffPlayer(Unit& unit, const BuffWords& words, EffectWord effect);
  int countBuffs(const BattleEntity& target, std::string_view tag) const { return target.buffs.count(tag); }
  /// All of them, or the `most` oldest. `strip` shows it, `dispel` doesn't.
  int dispel(BattleEntity& target, std::string_view tag, int most = 0);
  int strip(BattleEntity& target, std::string_view tag, int most = 0);
  /// Their time and counts run anew.
  void restartBuffs(BattleEntity& target, std::string_view tag);
  Until ownCombos(int times) const { return combosOf(actor.side(), times); }
  Until rivalCombos(int times) const { return combosOf(opposeBattleSide(actor.side()), times); }
  Until ownSideActs() const { return anyActsOf(actor.side()); }
  Until rivalSideActs() const { return anyActsOf(opposeBattleSide(actor.side())); }

  // --- other skills, other forms
  /// The fighter uses that skill at once, and this one is not over before. Without a target the skill finds one.
  void handOver(Unit& unit, SkillKind kind, Unit* target = nullptr);
  struct Look {
    const char* model;
    int rarity;
    const char* sect;
    std::vector<std::string> tags;
  };
  void transfigure(Unit& unit, std::string_view state, const Look& look);
  /// A number that the actor's player keeps for the battle; 0 until it is set.
  double& note(std::string_view name);
  /// Leaves the battle. False when it is on its way already.
  bool flee(double duration = 600);
  bool expel(Unit& unit, std::string_view animation);

  // --- what the scene shows
  void mark(Unit& unit, std::string_view role);
  void mark(const std::vector<Unit*>& units, std::string_view role);
  void unmark(const std::vector<Unit*>& units, std::string_view role);
  BattlePosition placeOf(const Unit& unit, const std::pair<double, double>& ranksAndLanes) const {
    return unit.position().shifted(ranksAndLanes.first, ranksAndLanes.second);
  }
  /// In front of the middle of the fighter's row.
  BattlePosition middleOfRow(const Unit& unit, double ranks) const {
    return {unit.side(), unit.position().rank + ranks, 2};
  }
  void runAndPlay(const BattlePosition& place, std::string_view animation, double runTime = kRunTime);
  void play(std::string_view animation);
  void perform(Unit& unit, record::Animation animation);
  void say(Unit& unit, std::string_view textKey, double duration, double delay = 0);
  void show(Unit& unit, record::PlayVFX effect);
  /// Energy flies from the actor to its player.
  void showEnergyGain();
  /// Later, within this run; nothing comes of it when the run is stopped before.
  void later(double delay, std::function<void()> call);

 protected:
  SkillRuntime& _runtime;
  const std::shared_ptr<const BattleSkill> _skill;
  const SkillAction& _action;

 private:
  friend class SkillRuntime;
  struct Pending {
    double time;
    int rank;  // at one moment: the skill's own steps, then delayed calls, then the end of its duration
    int sequence;
    std::function<void()> call;
  };

  BattleContext& battle() const;
  double now() const;
  void wakeAt(double time);
  void put(double time, int rank, std::function<void()> call);
  void arm();
  void wake();
  void resume();
  bool takeOff(Unit& unit);

  const WorkId _id;
  double _arrival = 0;
  Steps _steps;
  std::vector<Pending> _pending;
  int _sequence = 0;
  BattleTimers::Id _timer = 0;
  std::vector<WorkId> _handedTo;
  int _children = 0;  // of those, how many still run
  bool _waking = false;
  bool _released = false;
  bool _over = false;
  std::vector<Unit*> _held;  // stay on the field meanwhile
  SkillRun _use;
  std::vector<SkillHurt> _hurts;
};

/// A skill that somebody uses on a target.
class Cast : public Run {
 public:
  Cast(SkillRuntime& runtime, std::shared_ptr<const BattleSkill> skill, const SkillAction& action, Unit& actor,
       Unit& target, WorkId id, int place)
      : Run(runtime, std::move(skill), action, actor, id), target(target), place(place) {}

  Unit& target;
  const int place;  // in the combo, from 1

  /// The opening of most skills: runs to a place near the target, by ranks and lanes, and plays the animation there.
  void approach(const std::pair<double, double>& ranksAndLanes, std::string_view animation) {
    mark(target, "target");
    runAndPlay(placeOf(target, ranksAndLanes), animation);
  }
};

/// A skill that answers to what happens. `actor` is the fighter that has the skill.
class Reaction : public Run {
 public:
  struct Event {
    Unit* actor = nullptr;  // who acts, enters or dies
    Unit* target = nullptr;
    int side = 0;  // whose combo ended
    std::vector<Unit*> units;
    SkillKind kind = SkillKind::Regular;
    int place = 0;
    std::vector<SkillHurt> hurts;  // of the skill that is over
  };
  Reaction(SkillRuntime& runtime, std::shared_ptr<const BattleSkill> skill, const SkillAction& action, Unit& actor,
           WorkId id, Event event)
      : Run(runtime, std::move(skill), action, actor, id), event(std::move(event)) {}

  const Event event;
};

/// From the worst off to the healthiest; equals keep their order.
std::vector<Unit*> byHealth(std::vector<Unit*> units);
/// From the strongest attack to the weakest.
std::vector<Unit*> byAttack(std::vector<Unit*> units);
std::vector<Unit*> first(int count, std::vector<Unit*> units);

}  // namespace qel
