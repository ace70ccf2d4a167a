#pragma once

#include <vector>

#include "qel/battle/core/BattleSkillSystem.h"

namespace qel {

/// Runs every skill as a plain one of its kind: run to the target, hit once, return. What a skill without a definition
/// does, so that a gap in the data never stops a battle.
class PlainSkillSystem : public BattleSkillSystem {
 public:
  explicit PlainSkillSystem(BattleContext& battle) : _battle(battle) {}

  void buildSkills(Unit&) override {}
  void buildEnvironment(const EnvironmentData&) override {}
  void clearTriggers(Unit&) override {}
  WorkId start(SkillRun run) override;
  void stop(WorkId work, const char* reason) override;
  void stopActionsOf(Unit& unit, const char* reason) override;
  void trigger(Trigger, const TriggerData&) override {}
  bool isIdle() const override { return _works.empty(); }

  /// The hit of a plain skill. Two draws.
  static SkillHurt hit(BattleContext& battle, const SkillRun& run, WorkId work);

 private:
  struct Work {
    WorkId id;
    SkillRun run;
    SkillReport report;
  };
  void finish(WorkId work, const char* reason, bool completed);
  Work* find(WorkId work);

  BattleContext& _battle;
  std::vector<Work> _works;
};

}  // namespace qel
