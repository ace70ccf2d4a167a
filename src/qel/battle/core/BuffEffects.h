#pragma once

#include "qel/battle/core/Buff.h"

namespace qel {

class SkillCard;

/// The effects that buffs are made of.
namespace effect {

using Effect = std::unique_ptr<BuffEffect>;

/// Changes an attribute: `signedName` "+atkrate" raises it by `value`, "-unhurtrate" lowers it. `limit` is the largest
/// sum of all effects with the same `item`.
Effect numericEffect(std::string_view signedName, double value, std::string_view item = "+a",
                     std::optional<double> limit = {});
/// Gives the fighter a status. Without one the effect changes nothing, for buffs that only show something or carry
/// tags.
Effect statusEffect(std::optional<Status> status = {});
Effect daze();
Effect silence();
Effect numb();
Effect damageImmunity();
/// A shield, which takes damage before the hit points do. `limit` is the most that all shields of the fighter may have
/// together.
Effect shieldEffect(double value, std::optional<double> limit = {});
/// The fighter survives the next `lives` deadly hits with 1 hit point.
Effect neverDie(int lives);
/// The fighter revives after its death with `hp` hit points, or if that is 0 with the share `ratio` of its full health.
Effect revivalEffect(double hp, double ratio);
/// The target refuses new buffs with that tag.
Effect immuneEffect(std::string_view tag);
/// These three act every `interval` milliseconds: they cost hit points, heal, or take rage.
Effect periodHPDamage(std::string_view kind, double amount, double interval);
Effect periodHPRecover(std::string_view kind, double amount, double interval);
Effect periodRPDamage(std::string_view kind, double amount, double interval);
/// For buffs on a player: how fast energy grows, and how much all other gains bring. -0.2 is a fifth less.
Effect offsetEnergySpeedRate(double value);
Effect offsetEnergyGrowthRate(double value);
/// Changes only the size of the figure in the battle scene.
Effect resizeEffect(double change);
/// The fighter can't play the card that `chooser` returns. When it returns null, no card is sealed.
Effect sealCardEffect(std::function<SkillCard*(const Unit&)> chooser);

}  // namespace effect
}  // namespace qel
