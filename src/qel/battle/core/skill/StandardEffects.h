#pragma once

#include "qel/battle/core/skill/Run.h"

/// Effects that many skills have, always alike: with the same display, group, limit and tags, by which other skills
/// find them. They last longer or are stronger by the effect strength of the run's actor.
namespace qel {

// --- harm. Times are in milliseconds.
void applyBuffNumb(Run& run, Unit& unit, double duration = 32000);
void applyBuffDaze(Run& run, Unit& unit, double duration = 20000);
void applyBuffFreeze(Run& run, Unit& unit, double duration = 20000);
/// Lasts until the actor's rivals have ended so many combos, and never longer than 40 seconds.
void applyBuffSilence(Run& run, Unit& unit, int combos = 1);
void applyBuffPoison(Run& run, Unit& unit, double duration = 48000);
void applyBuffBurning(Run& run, Unit& unit, int copies = 1, double duration = 32000);
void applyBuffBleeding(Run& run, Unit& unit, int copies = 1);
/// Lowers most attributes a little for the rest of the battle. Up to five such buffs add up.
void applyBuffBloodCurse(Run& run, Unit& unit);

// --- help
/// Raises the chance of critical hits for the rest of the battle. Up to eight such buffs add up.
void applyBuffOverLord(Run& run, Unit& unit, int copies = 1);
/// How many buffs of applyBuffOverLord the actor's side has.
int countHaou(const Run& run);
/// Raises the actor's chance of critical hits until it has acted: by 2% times `strength` for each buff that countHaou()
/// counts.
void raiseCriticalRate(Run& run, double strength);
/// How many buffs with that tag the actor's whole side wears.
int countOnSide(const Run& run, std::string_view tag);
/// Lasts until the actor's rivals have ended so many combos.
void applyBuffShield(Run& run, Unit& unit, double value, int combos = 2);
/// A shield for a buff that the skill defines itself.
OptionalEffect evalShieldValue(const Run& run, double value);
void applyBuffDamageImmunity(Run& run, Unit& unit, double duration = 16000);
/// Makes the fighter's effects stronger, and refuses new harmful buffs. The duration 0 lasts until it is removed.
void applyBuffStorm(Run& run, Unit& unit, double duration = 0);
/// Gives a shield, reflection and attack at once.
void applyBuffFightingSpirit(Run& run, Unit& unit);
/// Healing that also stops bleeding.
void applyHPRecovery1(Run& run, Unit& unit, double amount);
void applyHPMultiRecovery(Run& run, Unit& unit, double amount, const Hits& hits);
/// The fighter's next blow can't be blocked, but its critical hits are weaker.
void applyGrabEffect(Run& run, Unit& unit);

// --- what potential breaks give to most heroes
// With the second potential break: factor for the damage of the hero's first card.
inline constexpr double kSecondBreakDamage = 1.45;
// With the third potential break: rage that the hero's second card gives on top.
inline constexpr double kThirdBreakRage = 80;
/// With the third potential break: less damage from unique skills until the rivals have ended a combo.
void guardAgainstUniques(Reaction& run);

// --- only shown
void paleFire(Run& run, Unit& unit, double duration);
void paleBoom(Run& run, Unit& unit);
void yellowFire(Run& run, Unit& unit, double duration);
/// Shows a text over the fighter's head. If there is one already, the new text comes `delay` milliseconds later.
void dalayqipao(Run& run, Unit& unit, std::string_view textKey, int fontSize, double delay = 500);

}  // namespace qel
