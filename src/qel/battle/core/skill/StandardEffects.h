#pragma once

#include "qel/battle/core/skill/Run.h"

/// What many skills do to a fighter, always in the same way: same display, group, limit and tags, by which other skills
/// find it. The run's actor is who does it; its effect strength makes it longer or harder.
namespace qel {

// --- harm. Times are in milliseconds.
void applyBuffNumb(Run& run, Unit& unit, double duration = 32000);
void applyBuffDaze(Run& run, Unit& unit, double duration = 20000);
void applyBuffFreeze(Run& run, Unit& unit, double duration = 20000);
/// Until the rival side has ended so many combos, and never longer than 40 seconds.
void applyBuffSilence(Run& run, Unit& unit, int combos = 1);
void applyBuffPoison(Run& run, Unit& unit, double duration = 48000);
void applyBuffBurning(Run& run, Unit& unit, int copies = 1, double duration = 32000);
void applyBuffBleeding(Run& run, Unit& unit, int copies = 1);
/// A little less of everything, up to five times, for good.
void applyBuffBloodCurse(Run& run, Unit& unit);

// --- help
/// More critical hits for each, up to eight, for good.
void applyBuffOverLord(Run& run, Unit& unit, int copies = 1);
int countHaou(const Run& run);
/// Until it has acted, the actor hits critically more often for every spotlight on its side.
void countOnSpotlights(Run& run, double strength);
/// How many buffs with that tag the actor's whole side wears.
int countOnSide(const Run& run, std::string_view tag);
/// Until the rival side has ended so many combos.
void applyBuffShield(Run& run, Unit& unit, double value, int combos = 2);
/// For a buff of one's own making.
EffectWord evalShieldValue(const Run& run, double value);
void applyBuffDamageImmunity(Run& run, Unit& unit, double duration = 16000);
/// Effects are stronger, and new harm doesn't take. 0 lasts until it is removed.
void applyBuffStorm(Run& run, Unit& unit, double duration = 0);
/// Shield, reflection and attack at once.
void applyBuffFightingSpirit(Run& run, Unit& unit);
/// Healing that also stops bleeding.
void applyHPRecovery1(Run& run, Unit& unit, double amount);
void applyHPMultiRecovery(Run& run, Unit& unit, double amount, const Hits& bites);
/// The fighter's next blow can't be blocked, but its critical hits are weaker.
void applyGrabEffect(Run& run, Unit& unit);

// --- what potential breaks give to most heroes
// Times the damage of their first card.
inline constexpr double kSecondBreakBlow = 1.45;
// More rage from their second card.
inline constexpr double kThirdBreakFlair = 80;
/// With the third one: less damage from unique skills until the rival side has ended its first combo.
void guardAgainstUniques(Reaction& run);

// --- only shown
void paleFire(Run& run, Unit& unit, double duration);
void paleBoom(Run& run, Unit& unit);
void yellowFire(Run& run, Unit& unit, double duration);
/// A text over the fighter's head; a second one waits its turn for `delay`.
void dalayqipao(Run& run, Unit& unit, std::string_view textKey, int fontSize, double delay = 500);

}  // namespace qel
