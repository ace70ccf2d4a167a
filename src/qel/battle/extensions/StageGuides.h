#pragma once

#include "qel/battle/core/BattleSimulator.h"

namespace qel {

/// The guide that the row of a campaign's point names in "StageGuide", for a simulator; nothing without one. Client and
/// server both take it along.
BattleSimulator::Wrap stageGuide(const Value& point);

}  // namespace qel
