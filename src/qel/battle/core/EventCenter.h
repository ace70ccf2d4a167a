#pragma once

#include <vector>

#include "common/Owner.h"

namespace qel {

class BattlePlayer;
class SkillCard;
class Unit;

/// What happens in a battle, for its own parts and for guided battles. Passive skills wait for a `Trigger` instead.
struct EventCenter {
  using Units = const std::vector<Unit*>&;

  // Carries the players whose waves are coming.
  Signal<const std::vector<BattlePlayer*>&> waveComing;
  Signal<> waveEntering, waveEntered, waveReady, goFighting;

  Signal<BattlePlayer&, Units> fightersSpawned;
  Signal<Units> fightersWillDie, fightersDied, fightersRevived;
  Signal<Units> fightersWillLeave, fightersLeft;

  Signal<BattlePlayer&, Unit&> willExecUniqueSkill;
  Signal<BattlePlayer&, Unit&, SkillCard&> willUseSkillCard, didUseSkillCard;
  Signal<BattlePlayer&> comboStarted, comboEnded;
};

}  // namespace qel
