#pragma once

#include "qel/battle/core/BattleSetup.h"

namespace qel {

class Unit;

/// One card of a fighter while it is shown.
class SkillCard {
 public:
  SkillCard(std::string id, const SkillData& skill, Unit& actor) : id(std::move(id)), skill(skill), actor(actor) {}

  /// The energy that the card costs now. A numbed fighter pays more.
  double actualCost() const;
  bool isSealed() const { return seals > 0; }
  Outcome checkAvailability() const;

  const std::string id;
  const SkillData& skill;
  Unit& actor;
  CardStatus status = CardStatus::Normal;
  // Number of buffs that seal the card. It can be played only when there are none.
  int seals = 0;
};

}  // namespace qel
