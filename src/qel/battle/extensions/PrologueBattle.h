#pragma once

#include "qel/battle/core/BattleRecorder.h"

namespace qel {

/// The record of the prologue, which nobody can win: Vasmor breaks his seal, and Tolvek turns into Kevlot. Its prompts
/// and stories are on the guide line.
BattleRecorder prologueBattle();

}  // namespace qel
