#pragma once

#include "qel/battle/core/BattleRecorder.h"

namespace qel {

/// The record of the prologue's battle, which is scripted and which the player loses: Vasmor breaks his seal, and
/// Tolvek turns into Kevlot. Its prompts and stories are on the guide line.
BattleRecorder prologueBattle();

}  // namespace qel
