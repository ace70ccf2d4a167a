#pragma once

#include "qel/battle/core/skill/SkillKit.h"

namespace qel {

inline constexpr const char* kCursedFire = "CURSED_FIRE";

/// Gives an enemy the buff "cursed fire": it takes more damage until the actor's side has ended a combo. The buff
/// replaces an earlier one.
inline void applyCursedFire(Run& run, Unit& enemy, double value, const std::vector<std::string>& display = {}) {
  run.applyBuff(enemy,
                {.display = display,
                 .times = endCombo(1, ofActorSide(run.actor)),
                 .group = kCursedFire,
                 .limit = 1,
                 .tags = {kCursedFire}},
                {numericEffect(-attr::unhurtrate, value * (1 + run.loadUnit(run.actor).effectstrg))});
}

}  // namespace qel
