#pragma once

/// All that a file of skills needs.
///
/// A skill is a function that tells what happens, in order:
///
///   Steps coldPress(Cast& cast) {
///     cast.approach({-1.7, 0}, "skill3");
///     co_await cast.at(600);
///     cast.hits(cast.target, cast.strike(cast.target), evenly({0, 333, 767}));
///     co_await cast.at(1867);
///     numb(cast, cast.target);
///   }
///
/// Run.h lists the words, StandardEffects.h what many skills do alike, SkillIndex.h how a function gets its name.
#include <algorithm>

#include "qel/battle/core/skill/Run.h"
#include "qel/battle/core/skill/SkillIndex.h"
#include "qel/battle/core/skill/StandardEffects.h"
