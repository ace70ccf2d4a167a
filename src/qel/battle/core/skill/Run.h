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
  bool isBattleForPVE() const;
  /// Ends the run at once: none of its later steps, hits and calls happens.
  void exitSkill();

  // --- the skill itself
  bool levelZero() const;
  bool awakened() const;
  bool debut() const;
  int level() const;
  /// A number of the skill's record.
  double arg(std::string_view name, double fallback) const;
  const DamageFactor& dmgFactor() const;

  // --- fighters, in cell order
  // The actor is one of them.
  std::vector<Unit*> friendUnits() const;
  std::vector<Unit*> friendUnits(const Selector& which) const;
  std::vector<Unit*> enemyUnits() const;
  std::vector<Unit*> enemyUnits(const Selector& which) const;
  std::vector<Unit*> allUnits() const;
  /// Up to `count` of them. 1 draw for each.
  std::vector<Unit*> randomN(int count, std::vector<Unit*> from);

  // --- chance
  /// 1 draw, also for 0 and 1.
  bool probTest(double chance);
  /// From `low` to `high`, both included. 1 draw.
  int random(int low, int high);
  /// The chance of an effect against what the fighter has against such effects.
  double evalProbValue1(const Unit& unit, double chance) const;
  /// The chance of something that nobody resists.
  double evalProbValue2(double chance) const;

  // --- numbers
  UnitSnapshot loadUnit(const Unit& unit) const { return UnitSnapshot(unit); }
  /// Potential breaks by place from 1, and how many there are.
  bool hasPotentialBreak(int place) const;
  int potentialBreak() const;

  // --- damage and healing
  /// What the actor does to that fighter as both are now. 2 draws: critical, blocked.
  Damage evalDamage(const Unit& unit);
  Damage evalDamage(const UnitSnapshot& self, const UnitSnapshot& enemy) {
    return evalDamage(self, enemy, dmgFactor());
  }
  Damage evalDamage(const UnitSnapshot& self, const UnitSnapshot& enemy, const DamageFactor& factor);
  void applyHPDamage(Unit& unit, const Damage& damage);
  void applyHPMultiDamage(Unit& unit, const Damage& damage, const Hits& hits);
  void applyHPRecovery(Unit& unit, double amount);
  /// By the skill's `cureFactor`, with an amount on top.
  double evalRecovery(const UnitSnapshot& healer, const UnitSnapshot& healee, RecoveryFactor fallback,
                      double extra = 0) const;
  /// Dies at once, unless it has lives left.
  void applyInstantDeath(Unit& unit);

  // --- rage, energy and cards
  void applyRP(Unit& unit, double amount);
  void applyRPDown(Unit& unit, double amount);
  /// The same without the mark that shows it.
  void applyRPRecovery(Unit& unit, double amount);
  void applyRPDamage(Unit& unit, double amount);
  /// In whole points; all other amounts of energy count 1000 a point.
  double getEnergy(const BattlePlayer& player) const;
  void increaseEnergy(BattlePlayer& player, double amount);
  void decreaseEnergy(BattlePlayer& player, double amount);
  /// Also when the skill is over by then.
  void delayIncreaseEnergy(double delay, BattlePlayer& player, double amount);
  /// The fighter's card of that place, from 1, stands ready again. Nothing when it has no such card.
  void renewSkillCard(Unit& unit, int place);

  // --- buffs
  void applyBuff(BattleEntity& target, BuffConfig words, BuffEffects effects);
  int countBuffs(const BattleEntity& target, std::string_view tag) const { return target.buffs.count(tag); }
  /// All of them, or the `most` oldest. What is tagged "UNDISPELABLE" goes only with whoever gave it. `dispel` shows
  /// it, `dispelBuff` doesn't.
  int dispelBuff(BattleEntity& target, std::string_view tag, int most = 0);
  int dispel(BattleEntity& target, std::string_view tag, int most = 0);
  /// Their time and counts run anew.
  void resetBuffsTiming(BattleEntity& target, std::string_view tag);

  // --- other skills, other forms
  /// The fighter uses that skill at once, and this one is not over before. Without a target the skill finds one.
  void execActiveSkill(Unit& unit, SkillKind kind, Unit* target = nullptr);
  struct Look {
    const char* model;
    int rarity;
    const char* sect;
    std::vector<std::string> tags;
  };
  void transfigure(Unit& unit, std::string_view figureState, const Look& look);
  /// A number that the actor's player keeps for the battle; 0 until it is set.
  double& globalInId(std::string_view name);
  /// Leaves the battle. False when it is on its way already.
  bool flee(double duration = 600);
  bool expel(Unit& unit, std::string_view animation);

  // --- what the scene shows
  void assignRoles(Unit& unit, std::string_view role);
  void assignRoles(const std::vector<Unit*>& units, std::string_view role);
  void unassignRoles(const std::vector<Unit*>& units, std::string_view role);
  BattlePosition unitPos(const Unit& unit, const std::pair<double, double>& ranksAndLanes = {}) const {
    return unit.position().shifted(ranksAndLanes.first, ranksAndLanes.second);
  }
  /// The actor runs there and plays the animation.
  void performSkillAnimation(const BattlePosition& place, std::string_view animation, double runTime = kRunTime);
  /// The same near somebody, by ranks and lanes: how a skill begins. Should that one fall before the skill has struck
  /// or come to the first moment that it waits for, it begins anew with the next target.
  void runTo(Unit& whom, const std::pair<double, double>& ranksAndLanes, std::string_view animation);
  /// In front of that one's row, in the middle of it or at another lane.
  void runToRow(Unit& whom, double ranks, std::string_view animation, double lane = 2);
  void perform(std::string_view animation);
  void perform(Unit& unit, record::Animation animation);
  void speak(Unit& unit, std::string_view textKey, double duration, double delay = 0);
  /// One line after the other; the style "boom" is the burst bubble.
  void speak(Unit& unit, std::vector<record::Statement> lines, std::string_view style = "", double delay = 0);
  void emote(Unit& unit, std::string_view emotion, double duration, double delay = 0);
  void playVFX(Unit& unit, record::PlayVFX effect);
  void actionMirror(Unit& unit, Value data);
  /// Over the whole field.
  void playGlobalVFX(record::PlayVFX effect);
  /// Energy flies from the actor to its player.
  void showCollectEnergy();
  /// Later, within this run; nothing comes of it when the run is stopped before.
  void delayCall(double delay, std::function<void()> call);

 protected:
  SkillRuntime& _runtime;
  const std::shared_ptr<const BattleSkill> _skill;
  const SkillAction& _action;

 private:
  friend class SkillRuntime;
  struct Pending {
    double time;
    // At one moment: the skill's own steps, then delayed calls, then the end of its duration.
    int rank;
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
  // Of its steps, after the cut-in
  double _start = 0;
  double _arrival = 0;
  // Whom it has set out for and not struck yet. Null for a skill that goes to nobody.
  const Unit* _goesTo = nullptr;
  Steps _steps;
  std::vector<Pending> _pending;
  int _sequence = 0;
  BattleTimers::Id _timer = 0;
  std::vector<WorkId> _handedTo;
  // Of those, how many still run.
  int _children = 0;
  bool _waking = false;
  bool _released = false;
  bool _over = false;
  // Stay on the field meanwhile.
  std::vector<Unit*> _held;
  SkillUse _use;
  std::vector<SkillHurt> _hurts;
};

/// A skill that somebody uses on a target.
class Cast : public Run {
 public:
  Cast(SkillRuntime& runtime, std::shared_ptr<const BattleSkill> skill, const SkillAction& action, Unit& actor,
       Unit& target, WorkId id, int actcnt)
      : Run(runtime, std::move(skill), action, actor, id), target(target), actcnt(actcnt) {}

  Unit& target;
  // Its place in the combo, from 1.
  const int actcnt;

  /// The opening of most skills: runs to a place near the target, by ranks and lanes, and plays the animation there.
  void approach(const std::pair<double, double>& ranksAndLanes, std::string_view animation) {
    assignRoles(target, "target");
    runTo(target, ranksAndLanes, animation);
  }
};

/// A skill that answers to what happens. `actor` is the fighter that has the skill.
class Reaction : public Run {
 public:
  struct Event {
    // Who acts, enters or dies.
    Unit* actor = nullptr;
    Unit* target = nullptr;
    // Whose combo ended
    int side = 0;
    std::vector<Unit*> units;
    SkillKind skillType = SkillKind::Regular;
    int actcnt = 0;
    ComboGrade comboGrade = ComboGrade::None;
    // Of the skill that is over.
    std::vector<SkillHurt> hurts;
  };
  Reaction(SkillRuntime& runtime, std::shared_ptr<const BattleSkill> skill, const SkillAction& action, Unit& actor,
           WorkId id, std::shared_ptr<const Event> event)
      : Run(runtime, std::move(skill), action, actor, id), event(*event), _event(std::move(event)) {}

  const Event& event;

  /// What the hits of the skill that is over came to, on all or on those that are meant. `enemyUnits` leaves out the
  /// fallen; `sumSkillHurts(!teammatesOf(run.actor.side())).deadly` counts them.
  struct HurtSum {
    bool crit = false, block = false;
    int deadly = 0;
    double eft = 0;
  };
  HurtSum sumSkillHurts() const;
  HurtSum sumSkillHurts(const Selector& which) const;

 private:
  // All who answer to it share it.
  const std::shared_ptr<const Event> _event;
};

/// By any number of a fighter, rising for '<' and falling for '>': sortBy(units, '<', &UnitSnapshot::hpRatio). Equals
/// keep their order.
std::vector<Unit*> sortBy(std::vector<Unit*> units, char order, double UnitSnapshot::*property);
/// From the first to the last place, counted from 1; fewer when there are fewer.
std::vector<Unit*> slice(const std::vector<Unit*>& units, int first, int last);

}  // namespace qel
