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

/// One use of a skill from its start to its end, with all functions that a skill may call. Every function acts at once
/// unless it takes a delay. "1 draw" means that the function draws one of the battle's random numbers: these have to be
/// drawn in the same order on every device.
class Run : public std::enable_shared_from_this<Run> {
 public:
  Run(SkillRuntime& runtime, std::shared_ptr<const BattleSkill> skill, const SkillAction& action, Unit& actor,
      RunId id);
  virtual ~Run();

  Unit& actor;

  // --- time
  /// What `co_await` takes: the skill goes on at that battle time.
  struct Moment {
    Run& run;
    double time;
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<>) const { run.wakeAt(time); }
    void await_resume() const {}
  };
  /// Waits until `milliseconds` after the actor has arrived at its target. For a skill whose actor stays in its place
  /// the time counts from the start.
  Moment at(double milliseconds) { return {*this, _arrival + milliseconds}; }
  Moment after(double milliseconds) { return {*this, now() + milliseconds}; }
  /// Milliseconds since the fight began.
  double battleTime() const;
  bool isBattleForPVE() const;
  /// Ends the skill at once: its further steps, hits and delayed calls are dropped.
  void exitSkill();

  // --- the skill itself
  // Which of its versions the skill has: see Form.
  bool levelZero() const;
  bool awakened() const;
  bool debut() const;
  int level() const;
  /// A number from the skill's row in the table "Skill"; `fallback` when the row has none of that name.
  double arg(std::string_view name, double fallback) const;
  const DamageFactor& dmgFactor() const;

  // --- fighters, in cell order
  // Friends include the actor.
  std::vector<Unit*> friendUnits() const;
  std::vector<Unit*> friendUnits(const Selector& which) const;
  std::vector<Unit*> enemyUnits() const;
  std::vector<Unit*> enemyUnits(const Selector& which) const;
  std::vector<Unit*> allUnits() const;
  /// The enemy at whom the actor's player aims now, or who is next if that one has fallen. Null when no enemy lives.
  Unit* nextTarget() const;
  /// Picks up to `count` fighters of `from`. 1 draw for each.
  std::vector<Unit*> randomN(int count, std::vector<Unit*> from);

  // --- chance
  /// 1 draw, also for 0 and 1.
  bool probTest(double chance);
  /// From `low` to `high`, both included. 1 draw.
  int random(int low, int high);
  /// The chance of a control effect, raised by the actor's `effectrate` and lowered by the unit's `uneffectrate`.
  double evalProbValue1(const Unit& unit, double chance) const;
  /// The chance of an effect that nothing resists, kept between 0 and 1.
  double evalProbValue2(double chance) const;

  // --- numbers
  UnitSnapshot loadUnit(const Unit& unit) const { return UnitSnapshot(unit); }
  /// hasPotentialBreak() says whether the actor's potential break at that place, from 1, is active; potentialBreak()
  /// how many are.
  bool hasPotentialBreak(int place) const;
  int potentialBreak() const;

  // --- damage and healing
  /// The damage that the actor would do to that fighter now. 2 draws: critical hit, block.
  Damage evalDamage(const Unit& unit);
  Damage evalDamage(const UnitSnapshot& self, const UnitSnapshot& enemy) {
    return evalDamage(self, enemy, dmgFactor());
  }
  Damage evalDamage(const UnitSnapshot& self, const UnitSnapshot& enemy, const DamageFactor& factor);
  void applyHPDamage(Unit& unit, const Damage& damage);
  void applyHPMultiDamage(Unit& unit, const Damage& damage, const Hits& hits);
  void applyHPRecovery(Unit& unit, double amount);
  /// The amount of healing by the factor `cureFactor` of the skill's row, or by `fallback` when the row has none, with
  /// `extra` on top.
  double evalRecovery(const UnitSnapshot& healer, const UnitSnapshot& healee, RecoveryFactor fallback,
                      double extra = 0) const;
  /// Kills the fighter at once, unless it has extra lives left.
  void applyInstantDeath(Unit& unit);

  // --- rage, energy and cards
  void applyRP(Unit& unit, double amount);
  void applyRPDown(Unit& unit, double amount);
  /// The same as applyRP() and applyRPDown(), but the battle scene doesn't show the change.
  void applyRPRecovery(Unit& unit, double amount);
  void applyRPDamage(Unit& unit, double amount);
  /// The player's energy in whole points. All other functions count 1000 a point.
  double getEnergy(const BattlePlayer& player) const;
  void increaseEnergy(BattlePlayer& player, double amount);
  void decreaseEnergy(BattlePlayer& player, double amount);
  /// Gives the energy after `delay` milliseconds, even if the skill is over by then.
  void delayIncreaseEnergy(double delay, BattlePlayer& player, double amount);
  /// Makes the fighter's card number `place`, 1 to 3, ready again. Does nothing when there is no such card.
  void renewSkillCard(Unit& unit, int place);

  // --- buffs
  void applyBuff(BattleEntity& target, BuffConfig config, BuffEffects effects);
  int countBuffs(const BattleEntity& target, std::string_view tag) const { return target.buffs.count(tag); }
  /// Removes all buffs with that tag, or the `most` oldest, and returns how many. A buff with the tag "UNDISPELABLE" is
  /// removed only if the actor has given it. The battle scene shows dispel(), but not dispelBuff().
  int dispelBuff(BattleEntity& target, std::string_view tag, int most = 0);
  int dispel(BattleEntity& target, std::string_view tag, int most = 0);
  /// Starts the duration and the count of all buffs with that tag anew.
  void resetBuffsTiming(BattleEntity& target, std::string_view tag);

  // --- other skills, other forms
  /// Makes a fighter use one of its skills at once. The running skill ends only after that one. Without a target the
  /// battle chooses one.
  void execActiveSkill(Unit& unit, SkillKind kind, Unit* target = nullptr);
  /// What changes with a fighter's form: its figure, rarity, sect and tags.
  struct Look {
    const char* model;
    int rarity;
    const char* sect;
    std::vector<std::string> tags;
  };
  /// Gives a fighter another form. Its skills may then do what SkillFamily::entryPoint() defines for `figureState`.
  void transfigure(Unit& unit, std::string_view figureState, const Look& look);
  /// A number that the actor's player keeps for the battle; 0 until it is set.
  double& playerNumber(std::string_view name);
  /// The actor leaves the battle; expel() makes another fighter leave. False for a fighter who is leaving already.
  bool flee(double duration = 600);
  bool expel(Unit& unit, std::string_view animation);

  // --- what the battle scene shows
  /// Tells the battle scene what the fighter is for this skill. record::AddRoles lists the roles.
  void assignRoles(Unit& unit, std::string_view role);
  void assignRoles(const std::vector<Unit*>& units, std::string_view role);
  void unassignRoles(const std::vector<Unit*>& units, std::string_view role);
  /// The fighter's position, shifted by ranks and lanes.
  BattlePosition unitPos(const Unit& unit, const std::pair<double, double>& ranksAndLanes = {}) const {
    return unit.position().shifted(ranksAndLanes.first, ranksAndLanes.second);
  }
  /// The actor runs to the place and plays the animation there.
  void performSkillAnimation(const BattlePosition& place, std::string_view animation, double runTime = kRunTime);
  /// The beginning of a skill: the actor runs to a place near `whom`, by ranks and lanes, and plays the animation
  /// there. If `whom` falls before the skill has struck or come to the end of its first wait, the skill begins anew
  /// with the next target.
  void runTo(Unit& whom, const std::pair<double, double>& ranksAndLanes, std::string_view animation);
  /// Like runTo(), to a place `ranks` behind the row of `whom`, or before it when negative. Lane 2 is the middle of the
  /// row.
  void runToRow(Unit& whom, double ranks, std::string_view animation, double lane = 2);
  void perform(std::string_view animation);
  void perform(Unit& unit, record::Animation animation);
  void speak(Unit& unit, std::string_view textKey, double duration, double delay = 0);
  /// Speaks the lines one after the other. The style "boom" gives the bubble a burst outline.
  void speak(Unit& unit, std::vector<record::Statement> lines, std::string_view style = "", double delay = 0);
  void emote(Unit& unit, std::string_view emotion, double duration, double delay = 0);
  void playVFX(Unit& unit, record::PlayVFX effect);
  /// Sends data to the fighter's figure.
  void actionMirror(Unit& unit, Value data);
  /// Plays an effect over the whole field.
  void playGlobalVFX(record::PlayVFX effect);
  /// Energy flies from the actor to its player.
  void showCollectEnergy();
  /// Calls back after `delay` milliseconds, unless the run is stopped before.
  void delayCall(double delay, std::function<void()> call);

 protected:
  SkillRuntime& _runtime;
  const std::shared_ptr<const BattleSkill> _skill;
  const SkillAction& _action;

 private:
  friend class SkillRuntime;
  /// A call that waits for its battle time.
  struct Pending {
    double time;
    // The order of calls at the same time: 0 for the skill's own steps, 1 for delayed calls, 2 for the end of its
    // duration.
    int rank;
    // The order of calls with the same time and rank.
    int sequence;
    std::function<void()> call;
  };

  BattleContext& battle() const;
  double now() const;
  /// Lets the skill's steps go on at that battle time.
  void wakeAt(double time);
  void addPending(double time, int rank, std::function<void()> call);
  /// Sets the timer for the first pending call.
  void setTimer();
  /// Makes all pending calls that are due.
  void wake();
  /// Lets the skill's steps go on now.
  void resume();
  /// False when the fighter is leaving already.
  bool removeFromField(Unit& unit);

  const RunId _id;
  // Battle times: when the steps start, after the cut-in, and when the actor arrives at its target.
  double _start = 0;
  double _arrival = 0;
  // The target that the actor is running to and hasn't hit yet; null when there is none.
  const Unit* _goesTo = nullptr;
  Steps _steps;
  std::vector<Pending> _pending;
  int _sequence = 0;
  BattleTimers::Id _timer = 0;
  // The skill runs that execActiveSkill() has started.
  std::vector<RunId> _startedRuns;
  // How many of _startedRuns are not over yet.
  int _unfinishedRuns = 0;
  bool _waking = false;
  bool _released = false;
  bool _over = false;
  // Fighters that have to stay on the field while the skill needs them.
  std::vector<Unit*> _held;
  SkillUse _use;
  std::vector<SkillHurt> _hurts;
};

/// The run of a skill that a fighter uses on a target.
class Cast : public Run {
 public:
  Cast(SkillRuntime& runtime, std::shared_ptr<const BattleSkill> skill, const SkillAction& action, Unit& actor,
       Unit& target, RunId id, int actcnt)
      : Run(runtime, std::move(skill), action, actor, id), target(target), actcnt(actcnt) {}

  Unit& target;
  // The skill's place in the combo, from 1.
  const int actcnt;

  /// The opening of most skills: runs to a place near the target, by ranks and lanes, and plays the animation there.
  void approach(const std::pair<double, double>& ranksAndLanes, std::string_view animation) {
    assignRoles(target, "target");
    runTo(target, ranksAndLanes, animation);
  }
};

/// The run of a skill that reacts to an event, such as a fighter's death. `actor` is the fighter that has the skill.
class Reaction : public Run {
 public:
  struct Event {
    // Who acts, enters or dies.
    Unit* actor = nullptr;
    Unit* target = nullptr;
    // The side whose combo ended, whose fighters entered, or whose fighter acts; else 0.
    int side = 0;
    std::vector<Unit*> units;
    SkillKind skillType = SkillKind::Regular;
    int actcnt = 0;
    ComboGrade comboGrade = ComboGrade::None;
    // The hits of the skill that is over; only for the triggers After...
    std::vector<SkillHurt> hurts;
  };
  Reaction(SkillRuntime& runtime, std::shared_ptr<const BattleSkill> skill, const SkillAction& action, Unit& actor,
           RunId id, std::shared_ptr<const Event> event)
      : Run(runtime, std::move(skill), action, actor, id), event(*event), _event(std::move(event)) {}

  const Event& event;

  /// The sum of several hits: whether any was critical or blocked, how many fighters died, and the health that they
  /// cost.
  struct HurtSum {
    bool crit = false, block = false;
    int deadly = 0;
    double eft = 0;
  };
  /// Sums up `event.hurts`, for all fighters or for those that `which` selects, the fallen included.
  HurtSum sumSkillHurts() const;
  HurtSum sumSkillHurts(const Selector& which) const;

 private:
  // Shared by all skills that react to the event.
  const std::shared_ptr<const Event> _event;
};

/// Sorts fighters by any number of UnitSnapshot, for '<' from small to large, for '>' from large to small. Fighters
/// with equal numbers keep their order. sortBy(units, '<', &UnitSnapshot::hpRatio)
std::vector<Unit*> sortBy(std::vector<Unit*> units, char order, double UnitSnapshot::*property);
/// The fighters from the place `first` to the place `last` of a list, counted from 1, as far as the list has them.
std::vector<Unit*> slice(const std::vector<Unit*>& units, int first, int last);

}  // namespace qel
