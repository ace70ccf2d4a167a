#pragma once

#include <vector>

#include "common/Owner.h"

namespace qel {

class BattlePlayer;
class SkillCard;
class Unit;

/// What happens in a battle, for passive skills, guided battles and statistics. Listeners are called in the order in
/// which they came.
struct EventCenter {
  using Units = const std::vector<Unit*>&;

  Signal<const std::vector<BattlePlayer*>&> waveComing;  // whose waves
  Signal<> waveEntering, waveEntered, waveReady, goFighting;

  Signal<BattlePlayer&, Units> fightersSpawned;
  Signal<Units> fightersWillDie, fightersDied, fightersRevived;
  Signal<Units> fightersWillLeave, fightersLeft;

  Signal<BattlePlayer&, Unit&> willExecUniqueSkill;
  Signal<BattlePlayer&, Unit&, SkillCard&> willUseSkillCard, didUseSkillCard;
  Signal<BattlePlayer&> comboStarted, comboEnded;
};

}  // namespace qel
