#pragma once

#include "qel/battle/core/Buff.h"

namespace qel {

class SkillCard;

/// The effects that buffs are made of.
namespace effect {

using Effect = std::unique_ptr<BuffEffect>;

/// "+atkrate" raises, "-unhurtrate" lowers. `item` keeps apart what one limit shall hold together.
Effect numeric(std::string_view signedName, double value, std::string_view item = "+a",
               std::optional<double> limit = {});
/// Changes nothing: the buff only shows, or carries its tags.
Effect none();
Effect status(Status status);
Effect daze();
Effect silence();
Effect numb();
Effect damageImmunity();
/// Takes damage before the hit points do.
Effect shield(double value);
/// So many deadly blows leave 1 hit point.
Effect neverDie(int lives);
/// Comes back after its death with that health.
Effect revival(double hp, double ratio);
/// New buffs with that tag don't take.
Effect immune(std::string_view tag);
/// Each `interval` milliseconds.
Effect periodHpDamage(std::string_view kind, double amount, double interval);
Effect periodHpRecovery(std::string_view kind, double amount, double interval);
Effect periodRpDamage(std::string_view kind, double amount, double interval);
/// On a player: how fast energy grows, and how much all other gains bring. -0.2 is a fifth less.
Effect energySpeed(double value);
Effect energyGrowth(double value);
/// Only the scene sees it.
Effect resize(double change);
/// One of the cards that the fighter shows can't be played; the chooser picks it, or null.
Effect sealCard(std::function<SkillCard*(const Unit&)> chooser);

}  // namespace effect
}  // namespace qel
