#pragma once

#include <string>

#include "config/RowOf.h"
#include "qel/battle/core/BattleSimulator.h"
#include "qel/battle/core/LessonRecords.h"

namespace qel {

class World;

/// The battle of a lesson, by a row of "StagePracticePoint". The player gets the heroes of that row.
BattleSetup practiceBattle(World& world, RowOf<"StagePracticePoint"> point, const std::string& playerId);

/// The reason in the result of a lesson that was completed.
inline constexpr const char* kLessonDone = "LESSON_DONE";

/// What BattleSimulator takes to run the lesson of this row: it asks the player for the row's "Moves" one after
/// another, begins again after a mistake, and ends the battle after the last move. Empty for a row without moves.
///
/// A move is a record::Exercise, {type, fighter, cost, gold, icon, cells, timeout}, with two more members:
///   with: 1       the move is asked for together with the one before it
///   energy: 8000  the move is asked for only when the player has that much energy
BattleSimulator::Wrap lessonOf(RowOf<"StagePracticePoint"> point);

/// Whether the exercise asks for this kind of input from this fighter. The card's cost and the timing don't matter
/// here.
bool isAskedFor(const BattleInput& input, const record::Exercise& exercise);

}  // namespace qel
