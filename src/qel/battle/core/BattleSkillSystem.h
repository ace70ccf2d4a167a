#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "common/Value.h"
#include "qel/battle/core/BattleTypes.h"

namespace qel {

class BattleContext;
class BattlePlayer;
class Unit;
struct SkillData;

/// One hit of a skill. `eft` is the health that it cost.
struct SkillHurt {
  Unit* unit = nullptr;
  double eft = 0;
  bool crit = false, block = false, deadly = false;
};

/// What a skill has done. Its user gets the report when the skill is over.
struct SkillReport {
  RunId runId = 0;
  // False when the skill was stopped.
  bool completed = true;
  std::vector<SkillHurt> hurts;
  // The last target: another one than SkillUse::target when that one fell before the skill struck it.
  Unit* target = nullptr;
};

/// How a skill is used, and whom to call back.
struct SkillUse {
  Unit* actor = nullptr;
  SkillKind kind = SkillKind::Regular;
  Unit* target = nullptr;
  // Place in the combo, from 1.
  int actcnt = 1;
  ComboGrade grade = ComboGrade::None;
  // Share that the combo adds to the skill's damage.
  double combo = 0;
  // Called when the actor is free again.
  std::function<void()> released;
  // Called when nothing of the skill is pending any more, after `released`.
  std::function<void(const SkillReport&)> ended;
  // Called in place of both when no target was left before the skill could strike.
  std::function<void(const SkillReport&)> dropped;
};

/// Moments at which passive skills may act.
enum class Trigger : std::uint8_t {
  SelfEnter,
  SelfWillDie,
  UnitsEnter,
  UnitsDied,
  UnitsRevived,
  ComboEnded,
  BeforeRegularSkill,
  AfterRegularSkill,
  BeforeDebutSkill,
  AfterDebutSkill,
  BeforeUniqueSkill,
  AfterUniqueSkill,
  BeforeCardSkill,
  AfterCardSkill,
  Count,
};

struct TriggerData {
  // Who acts, enters or dies.
  Unit* actor = nullptr;
  Unit* target = nullptr;
  // Whose combo ended, whose fighters entered, or whose fighter acts.
  BattlePlayer* player = nullptr;
  // The fighters that entered, died or revived.
  const std::vector<Unit*>* units = nullptr;
  int actcnt = 0;
  ComboGrade grade = ComboGrade::None;
  SkillKind kind = SkillKind::Regular;
  // Only for the triggers After..., else null.
  const SkillReport* report = nullptr;
};

/// Runs skills for the battle, which decides who acts, when and at what price.
class BattleSkillSystem {
 public:
  virtual ~BattleSkillSystem() = default;

  /// Builds the skills of a fighter that has just entered, and registers the triggers that they wait for.
  virtual void buildSkills(Unit& unit) = 0;
  /// Registers the triggers of skills that belong to the stage or a whole side, and to no fighter.
  virtual void buildEnvironment(int side, const std::vector<SkillData>& skills) = 0;
  /// Removes the triggers of a fighter that has left.
  virtual void clearTriggers(Unit& unit) = 0;

  /// Starts the skill; `released` and `ended` come later, never during this call.
  virtual RunId start(SkillUse use) = 0;
  /// Stops a run: what is pending is dropped, and the run ends with `completed` false.
  virtual void stop(RunId runId, const char* reason) = 0;
  /// Stops whatever the fighter does, passives too.
  virtual void stopActionsOf(Unit& unit, const char* reason) = 0;
  /// Skills whose target has fallen before they hit it begin again with the next target. When no enemy is left, they
  /// are dropped, and their price is given back.
  virtual void retargetSkills(const Unit& fallen) = 0;
  /// SelfEnter and SelfWillDie reach only the skills of `data.actor`, all others every skill that waits for them.
  virtual void trigger(Trigger trigger, const TriggerData& data) = 0;
  /// True when no fighter is busy with a skill.
  virtual bool isIdle() const = 0;
  /// Battle time at which the last fighter became free.
  virtual double idleSince() const = 0;
  /// Milliseconds for which this kind of skill keeps the actor busy.
  virtual double duration(const Unit& actor, SkillKind kind) const = 0;
  /// Runs a definition that isn't one of the actor's skills, such as a combo recipe's effect. Without a definition of
  /// that name nothing happens.
  virtual void runEffect(std::string_view definition, const Value& args, Unit& actor) = 0;
};

std::unique_ptr<BattleSkillSystem> makeSkillSystem(BattleContext& battle);

}  // namespace qel
