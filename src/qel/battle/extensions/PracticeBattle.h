#pragma once

#include <string>

#include "config/RowOf.h"
#include "qel/battle/core/BattleSimulator.h"
#include "qel/battle/core/LessonRecords.h"

namespace qel {

class World;

/// A lesson's battle: the player leads heroes that the lesson lends, as the row of "StagePracticePoint" says.
BattleSetup practiceBattle(World& world, RowOf<"StagePracticePoint"> point, const std::string& playerId);

/// The reason in the result of a lesson that was completed.
inline constexpr const char* kLessonDone = "LESSON_DONE";

/// Leads the player through the lesson of this row: asks for its "Moves" one after another, shows them on the guide
/// line, begins again after a miss, and ends the battle after the last one. Nothing for a row without moves.
///
/// A move is an exercise as records tell it: {type, fighter, cost, gold, icon, cells, timeout}, and besides
///   with: 1       is expected together with the one before it
///   energy: 8000  is expected only from that much energy on
BattleSimulator::Wrap lessonOf(RowOf<"StagePracticePoint"> point);

/// Whether a move asks for such an input from that fighter. Doesn't look at the card's cost and the timing.
bool isAskedFor(const BattleInput& input, const record::Exercise& exercise);

}  // namespace qel
