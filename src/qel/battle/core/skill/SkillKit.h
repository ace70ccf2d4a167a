#pragma once

/// Includes everything that a file of skills needs.
///
/// A skill is a function that tells what happens, step by step. It is named after the skill, here "Cold Press":
///
///   Steps coldPress(Cast& cast) {
///     cast.approach({-1.7, 0}, "skill3");
///     co_await cast.at(600);
///     cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target), evenly({0, 333, 767}));
///     co_await cast.at(1867);
///     applyBuffNumb(cast, cast.target);
///   }
///
/// Run.h lists the functions that a skill may call, StandardEffects.h effects that many skills have, SkillIndex.h how a
/// function becomes a skill.
/// src/skills/README.md shows how skills, families and passives are written.
#include <algorithm>

#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/skill/Run.h"
#include "qel/battle/core/skill/SkillIndex.h"
#include "qel/battle/core/skill/StandardEffects.h"

namespace qel {
// So that files of skills can call the functions of BuffEffects.h by their short names.
using namespace effect;
}  // namespace qel
