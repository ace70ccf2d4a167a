#pragma once

#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/develop/SkillSystem.h"

namespace qel {

class Cell;

/// Shows a skill's icon with its level in a cell; locked while the skill isn't open.
void showSkillIcon(Cell& cell, const SkillShowData& skill);

/// Fills a list with what a skill does and gives, and with explanations of its battle effects. Each line is a copy of
/// the template "line", "gain" or "marks" in `part`.
void showSkillTexts(const ScreenPart& part, Node& list, const SkillShowData& skill);

}  // namespace qel
