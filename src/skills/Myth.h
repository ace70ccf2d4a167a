#pragma once

#include "qel/battle/core/skill/SkillKit.h"

/// What fighters of the moth map do to each other, and what its two heroes, Dovan and Hestrel, have in common: they
/// make enemies dizzy, strike the dizzy harder, and share their shields. Most of it is switched on by numbers of the
/// skill's record, which the map's helpers raise.
namespace qel {

// --- what any skill of the map may do to a fighter. A factor of 0 leaves the thing out.

/// 1 draw. Who makes somebody dizzy gains flair, and its player energy.
void applyBuffMythDaze(Run& run, Unit& unit, double chance, double rage, double energy);
/// Of the dizzy only: 1 draw, and they take more damage for good.
void applyBuffMaim(Run& run, Unit& unit, double chance);
/// Flair for a blow at somebody who is dizzy already.
void applyBuffDazeRPUp(Run& run, const Unit& unit, double rage);
/// What comes with a shield.
void applyBuffShieldAddAttr(Run& run, Unit& unit, double reflection, double unhurtrate);
/// Both until somebody of the actor's side has acted.
void applyFireCrit(Run& run, Unit& unit, double critrate);
void applyIgnoreDef(Run& run, Unit& unit, double defweaken);
/// 1 draw. Burns a share of the health that is there now, up to three times at once.
void applyRagingFire(Run& run, Unit& unit, double chance);
/// 1 draw. Less attack, and with the other two numbers less guard.
void applyMelt(Run& run, Unit& unit, double chance, double unhurtrate, double unblockrate);
/// Bleeding that friends can deepen and quicken. With an injury the fighter also hits less hard.
void applyBuffSpecialBleeding(Run& run, Unit& unit, double unhurtrate, double injury, double critstrg);
/// The same for those who bleed already.
void addBuffSpecialBleeding(Run& run, Unit& unit, double unhurtrate, double injury, double critstrg);

inline bool isDazed(const Run& run, const Unit& unit) { return run.countBuffs(unit, "DAZE") > 0; }

// --- what Dovan and Hestrel share

/// Of the attack or the like, with the reflection and the guard that the skill's record adds to every shield.
void giveMythShield(Run& run, Unit& unit, double value);
void giveBareMythShield(Run& run, Unit& unit, double value);
void strengthenMythShield(Run& run, Unit& unit);
/// Whoever has less gets the difference, the actor or each marked friend. Its own shield counts as it was told.
void balanceMythShields(Cast& cast, double ownShield, const char* mark);

/// The daze that comes with each of their cards.
void applyCardDaze(Cast& cast);
/// Harder against the dizzy, and by a share of the actor's own shield.
void addMythBonuses(Cast& cast, Damage& damage, const UnitSnapshot& self, double shieldShare, bool showThump = true);

/// When somebody aims at the owner: 1 draw for each of three helps that the record has, also while it still has them.
void answerToAim(Reaction& run);

}  // namespace qel
