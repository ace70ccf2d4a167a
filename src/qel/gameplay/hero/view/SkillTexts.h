#pragma once

#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/develop/SkillSystem.h"

namespace qel {

class Cell;

/// A skill's sign in a cell, with its level; a lock while it is not open.
void showSkillIcon(Cell& cell, const SkillShowData& skill);

/// What a skill does and gives, line by line, and what its marks mean, into a list: copies of the templates "line",
/// "gain" and "marks".
void showSkillTexts(const ScreenPart& part, Node& list, const SkillShowData& skill);

}  // namespace qel
