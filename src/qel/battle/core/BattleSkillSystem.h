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

struct SkillHurt {
  Unit* unit = nullptr;
  double eft = 0;
  bool crit = false, block = false, deadly = false;
};

/// What a skill did once it is over.
struct SkillReport {
  WorkId work = 0;
  // False when it was stopped.
  bool completed = true;
  std::vector<SkillHurt> hurts;
  // Another one than at its start when that one fell too early.
  Unit* target = nullptr;
};

/// One use of a skill.
struct SkillUse {
  Unit* actor = nullptr;
  SkillKind kind = SkillKind::Regular;
  Unit* target = nullptr;
  // Place in the combo.
  int actcnt = 1;
  ComboGrade grade = ComboGrade::None;
  // What the combo adds to its damage.
  double combo = 0;
  // Its duration no longer holds the actor.
  std::function<void()> released;
  // Nothing of it is pending; after `released`
  std::function<void(const SkillReport&)> ended;
  // In place of both: nobody was left to strike before it could.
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
  // Whose combo ended
  BattlePlayer* player = nullptr;
  const std::vector<Unit*>* units = nullptr;
  int actcnt = 0;
  ComboGrade grade = ComboGrade::None;
  SkillKind kind = SkillKind::Regular;
  // Of the after-triggers
  const SkillReport* report = nullptr;
};

/// What the battle asks of skills. The battle decides who acts, when and at what price; this side runs what a skill
/// does.
class BattleSkillSystem {
 public:
  virtual ~BattleSkillSystem() = default;

  /// For a fighter that has just been settled: builds its skills and registers what they wait for.
  virtual void buildSkills(Unit& unit) = 0;
  /// Skills of the stage or of a side as a whole, which no fighter has.
  virtual void buildEnvironment(int side, const std::vector<SkillData>& skills) = 0;
  /// The skills of a fighter that left no longer wait for anything.
  virtual void clearTriggers(Unit& unit) = 0;

  /// Starts the skill; `released` and `ended` come later, never during this call.
  virtual WorkId start(SkillUse use) = 0;
  /// Drops what is pending of a run; it ends with `completed` false.
  virtual void stop(WorkId work, const char* reason) = 0;
  /// Stops whatever the fighter does, passives too.
  virtual void stopActionsOf(Unit& unit, const char* reason) = 0;
  /// No skill is spent on the fallen: whoever has set out for it and not struck yet goes to the next target. Without
  /// one the skill is dropped.
  virtual void turnFrom(const Unit& fallen) = 0;
  /// Self triggers reach the actor's skills alone, the others all that wait for them.
  virtual void trigger(Trigger trigger, const TriggerData& data) = 0;
  /// No skill holds its fighter.
  virtual bool isIdle() const = 0;
  /// When the last one let go.
  virtual double idleSince() const = 0;
  /// How long the skill will hold its actor.
  virtual double duration(const Unit& actor, SkillKind kind) const = 0;
  /// Runs a definition that is no skill of the actor, such as what a combo earns. An unknown one does nothing.
  virtual void runEffect(std::string_view definition, const Value& args, Unit& actor) = 0;
};

std::unique_ptr<BattleSkillSystem> makeSkillSystem(BattleContext& battle);

}  // namespace qel
