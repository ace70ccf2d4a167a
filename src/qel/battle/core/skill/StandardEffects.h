#pragma once

#include "qel/battle/core/skill/Run.h"

/// Effects that many skills have. They are always the same: with the same display, group, limit and tags, by which
/// other skills find them. The effect strength of the run's actor makes them longer or stronger.
namespace qel {

// --- harmful buffs. Times are in milliseconds.
void applyBuffNumb(Run& run, Unit& unit, double duration = 32000);
void applyBuffDaze(Run& run, Unit& unit, double duration = 20000);
void applyBuffFreeze(Run& run, Unit& unit, double duration = 20000);
/// Silences the fighter until the actor's rivals have ended `combos` combos, at most for 40 seconds.
void applyBuffSilence(Run& run, Unit& unit, int combos = 1);
void applyBuffPoison(Run& run, Unit& unit, double duration = 48000);
void applyBuffBurning(Run& run, Unit& unit, int copies = 1, double duration = 32000);
void applyBuffBleeding(Run& run, Unit& unit, int copies = 1);
/// Lowers most attributes a little for the rest of the battle. Up to five such buffs add up.
void applyBuffBloodCurse(Run& run, Unit& unit);

// --- helpful buffs
/// Raises the chance of critical hits for the rest of the battle. Up to eight such buffs add up.
void applyBuffOverLord(Run& run, Unit& unit, int copies = 1);
/// How many buffs of applyBuffOverLord the actor's side has.
int countHaou(const Run& run);
/// Raises the actor's chance of critical hits until it has acted: by 2% times `strength` for each buff that countHaou()
/// counts.
void raiseCriticalRate(Run& run, double strength);
/// How many buffs with that tag all fighters of the actor's side have together.
int countOnSide(const Run& run, std::string_view tag);
/// Gives a shield that lasts until the actor's rivals have ended `combos` combos.
void applyBuffShield(Run& run, Unit& unit, double value, int combos = 2);
/// The effect for a buff that the skill defines itself: a shield, whose value grows with the actor's "$shieldrate".
OptionalEffect evalShieldValue(const Run& run, double value);
void applyBuffDamageImmunity(Run& run, Unit& unit, double duration = 16000);
/// Makes the fighter's effects stronger and keeps harmful buffs off. With the duration 0 the buff lasts until it is
/// removed.
void applyBuffStorm(Run& run, Unit& unit, double duration = 0);
/// Gives a shield, reflection and attack at once.
void applyBuffFightingSpirit(Run& run, Unit& unit);
/// Heals a fighter and stops its bleeding; applyHPMultiRecovery() does so in several parts.
void applyHPRecovery1(Run& run, Unit& unit, double amount);
void applyHPMultiRecovery(Run& run, Unit& unit, double amount, const Hits& hits);
/// The fighter's next attack can't be blocked, but its critical hits are weaker.
void applyGrabEffect(Run& run, Unit& unit);

// --- what potential breaks give to most heroes
// Factor for the damage of a hero's first card, once the second potential break is active.
inline constexpr double kSecondBreakDamage = 1.45;
// Rage that a hero's second card gives on top, once the third potential break is active.
inline constexpr double kThirdBreakRage = 80;
/// If the actor's third potential break is active, it takes less damage from unique skills until the rivals have ended
/// a combo.
void guardAgainstUniques(Reaction& run);

// --- effects that are only shown
/// A violet flame on the fighter, or a violet explosion.
void paleFire(Run& run, Unit& unit, double duration);
void paleBoom(Run& run, Unit& unit);
void yellowFire(Run& run, Unit& unit, double duration);
/// Shows a text over the fighter's head. If there is one already, the new text comes `delay` milliseconds later.
void dalayqipao(Run& run, Unit& unit, std::string_view textKey, int fontSize, double delay = 500);

}  // namespace qel
