#pragma once

#include "qel/battle/core/BattleSetup.h"

namespace qel {

class BattleContext;
class BattlePlayer;
class SkillCard;
class Unit;

/// Deals cards to the used windows of the player's fighters. A fighter draws from a bag of its cards without putting
/// back, so no card stays away long. One draw a card.
void dealSkillCards(BattleContext& battle, BattlePlayer& player);

/// Shows that card anew: in the first used window, else in place of the first card. No draw.
void renewSkillCard(BattleContext& battle, Unit& unit, const SkillData& skill, int window = 1);

void setCardStatus(BattleContext& battle, SkillCard& card, CardStatus status);

}  // namespace qel
