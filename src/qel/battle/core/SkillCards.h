#pragma once

#include "qel/battle/core/BattleSetup.h"

namespace qel {

class BattleContext;
class BattlePlayer;
class SkillCard;
class Unit;

/// Deals cards to all windows whose card is used or missing. A fighter draws each of its cards once before all come
/// again, so no card stays away long. Draws one random number for each card.
void dealSkillCards(BattleContext& battle, BattlePlayer& player);

/// Shows a card of this skill again: in the first window whose card is used or missing, else in `window`. Draws no
/// random number.
void renewSkillCard(BattleContext& battle, Unit& unit, const SkillData& skill, int window = 1);

void setCardStatus(BattleContext& battle, SkillCard& card, CardStatus status);

}  // namespace qel
