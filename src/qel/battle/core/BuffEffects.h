#pragma once

#include "qel/battle/core/Buff.h"

namespace qel {

class SkillCard;

/// The effects that buffs are made of.
namespace effect {

using Effect = std::unique_ptr<BuffEffect>;

/// "+atkrate" raises an attribute by `value`, "-unhurtrate" lowers it. `limit` is for the sum of all effects with the
/// same `item`.
Effect numericEffect(std::string_view signedName, double value, std::string_view item = "+a",
                     std::optional<double> limit = {});
/// Without a status the effect changes nothing: the buff only shows, or carries its tags.
Effect statusEffect(std::optional<Status> status = {});
Effect daze();
Effect silence();
Effect numb();
Effect damageImmunity();
/// Takes damage before the hit points do. `limit` is for all shields of the fighter together.
Effect shieldEffect(double value, std::optional<double> limit = {});
/// The next `lives` deadly hits leave the fighter 1 hit point.
Effect neverDie(int lives);
/// The fighter revives after its death with `hp` hit points, or if that is 0 with the share `ratio` of its full health.
Effect revivalEffect(double hp, double ratio);
/// Refuses new buffs with that tag.
Effect immuneEffect(std::string_view tag);
/// Effects that act every `interval` milliseconds.
Effect periodHPDamage(std::string_view kind, double amount, double interval);
Effect periodHPRecover(std::string_view kind, double amount, double interval);
Effect periodRPDamage(std::string_view kind, double amount, double interval);
/// For buffs on a player: how fast energy grows, and how much all other gains bring. -0.2 is a fifth less.
Effect offsetEnergySpeedRate(double value);
Effect offsetEnergyGrowthRate(double value);
/// Changes only the size of the figure in the battle scene.
Effect resizeEffect(double change);
/// The fighter can't play the card that `chooser` picks, which may be null.
Effect sealCardEffect(std::function<SkillCard*(const Unit&)> chooser);

}  // namespace effect
}  // namespace qel
