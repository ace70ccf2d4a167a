#pragma once

#include "qel/battle/core/Buff.h"

namespace qel {

class SkillCard;

/// The effects that buffs are made of.
namespace effect {

using Effect = std::unique_ptr<BuffEffect>;

/// "+atkrate" raises, "-unhurtrate" lowers. `item` keeps apart what one limit shall hold together.
Effect numericEffect(std::string_view signedName, double value, std::string_view item = "+a",
                     std::optional<double> limit = {});
/// Without a status it changes nothing: the buff only shows, or carries its tags.
Effect statusEffect(std::optional<Status> status = {});
Effect daze();
Effect silence();
Effect numb();
Effect damageImmunity();
/// Takes damage before the hit points do. With a limit it adds no more than all shields together may have.
Effect shieldEffect(double value, std::optional<double> limit = {});
/// So many deadly blows leave 1 hit point.
Effect neverDie(int lives);
/// Comes back after its death with that health.
Effect revivalEffect(double hp, double ratio);
/// New buffs with that tag don't take.
Effect immuneEffect(std::string_view tag);
/// Each `interval` milliseconds.
Effect periodHPDamage(std::string_view kind, double amount, double interval);
Effect periodHPRecover(std::string_view kind, double amount, double interval);
Effect periodRPDamage(std::string_view kind, double amount, double interval);
/// On a player: how fast energy grows, and how much all other gains bring. -0.2 is a fifth less.
Effect offsetEnergySpeedRate(double value);
Effect offsetEnergyGrowthRate(double value);
/// Only the scene sees it.
Effect resizeEffect(double change);
/// One of the cards that the fighter shows can't be played; the chooser picks it, or null.
Effect sealCardEffect(std::function<SkillCard*(const Unit&)> chooser);

}  // namespace effect
}  // namespace qel
