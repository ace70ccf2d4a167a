#pragma once

#include "qel/battle/core/BattleRecorder.h"

namespace qel {

/// The last act, as it went wrong: Vasmor breaks his seal, Tolvek turns over. Its prompts and stories stand on the
/// guide line.
BattleRecorder prologueBattle();

}  // namespace qel
