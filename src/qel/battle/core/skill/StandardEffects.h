#pragma once

#include "qel/battle/core/skill/Run.h"

/// What many skills do to a fighter, always in the same way: same display, group, limit and tags, by which other skills
/// find it. The run's actor is who does it; its effect strength makes it longer or harder.
namespace qel {

// --- harm. Times are in milliseconds.
void numb(Run& run, Unit& unit, double duration = 32000);
void daze(Run& run, Unit& unit, double duration = 20000);
void freeze(Run& run, Unit& unit, double duration = 20000);
/// Until the rival side has ended so many combos, and never longer than 40 seconds.
void silence(Run& run, Unit& unit, int combos = 1);
void poison(Run& run, Unit& unit, double duration = 48000);
void burn(Run& run, Unit& unit, int copies = 1, double duration = 32000);
void bleed(Run& run, Unit& unit, int copies = 1);
/// A little less of everything, up to five times, for good.
void curse(Run& run, Unit& unit);

// --- help
/// More critical hits for each, up to eight, for good.
void spotlight(Run& run, Unit& unit, int copies = 1);
int sideSpotlights(const Run& run);
/// Until the rival side has ended so many combos.
void shield(Run& run, Unit& unit, double value, int combos = 2);
/// For a buff of one's own making.
EffectWord shieldEffect(const Run& run, double value);
void laminate(Run& run, Unit& unit, double duration = 16000);
/// Effects are stronger, and new harm doesn't take. 0 lasts until it is removed.
void storm(Run& run, Unit& unit, double duration = 0);
/// Shield, reflection and attack at once.
void fightingSpirit(Run& run, Unit& unit);
/// Healing that also stops bleeding.
void nurse(Run& run, Unit& unit, double amount);
void nurseInBites(Run& run, Unit& unit, double amount, const Hits& bites);
/// The fighter's next blow can't be blocked, but its critical hits are weaker.
void grab(Run& run, Unit& unit);

/// With the third potential break: less damage from unique skills until the rival side has ended its first combo.
void guardAgainstUniques(Reaction& run);

// --- only shown
void violetFire(Run& run, Unit& unit, double duration);
void violetBlast(Run& run, Unit& unit);
void yellowFire(Run& run, Unit& unit, double duration);
/// A text over the fighter's head; a second one waits its turn for `delay`.
void floatText(Run& run, Unit& unit, std::string_view textKey, int fontSize, double delay = 500);

}  // namespace qel
