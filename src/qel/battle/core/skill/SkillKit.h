#pragma once

/// All that a file of skills needs.
///
/// A skill is a function that tells what happens, in order:
///
///   Steps coldPress(Cast& cast) {
///     cast.approach({-1.7, 0}, "skill3");
///     co_await cast.at(600);
///     cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target), evenly({0, 333, 767}));
///     co_await cast.at(1867);
///     applyBuffNumb(cast, cast.target);
///   }
///
/// Run.h lists the functions, StandardEffects.h what many skills do alike, SkillIndex.h how a function gets its name.
/// src/skills/README.md shows how skills, families and passives are written.
#include <algorithm>

#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/skill/Run.h"
#include "qel/battle/core/skill/SkillIndex.h"
#include "qel/battle/core/skill/StandardEffects.h"

namespace qel {
// Files of skills use the functions of this namespace all the time.
using namespace effect;
}  // namespace qel
