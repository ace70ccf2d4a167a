#pragma once

#include "qel/battle/core/skill/SkillKit.h"

/// Effects that fighters of the moth map have, and what its two heroes, Dovan and Hestrel, have in common: they daze
/// enemies, hit dazed ones harder, and share their shields. Most effects are switched on by numbers in the skill's
/// record, which the map's helpers raise.
namespace qel {

// --- what any skill of the map may do to a fighter. A factor of 0 leaves the thing out.

/// Dazes the unit by this chance. Then the actor gets rage, and its player energy points. 1 draw.
void applyBuffMythDaze(Run& run, Unit& unit, double chance, double rage, double energy);
/// Makes a dazed unit take more damage for six minutes, by this chance. 1 draw if the unit is dazed.
void applyBuffMaim(Run& run, Unit& unit, double chance);
/// Gives the actor rage if the unit is dazed already.
void applyBuffDazeRPUp(Run& run, const Unit& unit, double rage);
/// Reflection and damage reduction, as they come with a shield.
void applyBuffShieldAddAttr(Run& run, Unit& unit, double reflection, double unhurtrate);
/// applyFireCrit() raises the chance of critical hits, applyIgnoreDef() ignores a part of the defence. Both last until
/// anybody on the actor's side has acted.
void applyFireCrit(Run& run, Unit& unit, double critrate);
void applyIgnoreDef(Run& run, Unit& unit, double defweaken);
/// Burns the unit by this chance, for a share of its present health. Up to three such buffs add up. 1 draw.
void applyRagingFire(Run& run, Unit& unit, double chance);
/// Lowers the unit's attack by this chance, and the other two attributes by these numbers. 1 draw.
void applyMelt(Run& run, Unit& unit, double chance, double unhurtrate, double unblockrate);
/// Makes the unit bleed. Some buffs on the actor's side let it bleed without limit, or faster. With `injury` the unit's
/// critical hits are weaker, too.
void applyBuffSpecialBleeding(Run& run, Unit& unit, double unhurtrate, double injury, double critstrg);
/// Like applyBuffSpecialBleeding(), but only for a unit that bleeds already.
void addBuffSpecialBleeding(Run& run, Unit& unit, double unhurtrate, double injury, double critstrg);

inline bool isDazed(const Run& run, const Unit& unit) { return run.countBuffs(unit, "DAZE") > 0; }

// --- what Dovan and Hestrel share

/// Gives a shield, with the reflection and damage reduction that the skill's record adds to it. giveBareMythShield()
/// gives only the shield, strengthenMythShield() only the rest.
void giveMythShield(Run& run, Unit& unit, double value);
void giveBareMythShield(Run& run, Unit& unit, double value);
void strengthenMythShield(Run& run, Unit& unit);
/// Compares the actor's shield with that of each teammate that has the tag `mark`. The one with less gets the
/// difference.
void balanceMythShields(Cast& cast, double ownShield, const char* mark);

/// The daze that each card of Dovan and Hestrel may bring.
void applyCardDaze(Cast& cast);
/// Raises the damage against dazed targets, and adds a share of the actor's shield.
void addMythBonuses(Cast& cast, Damage& damage, const UnitSnapshot& self, double shieldShare, bool showThump = true);

/// For skills that aim at the owner: gives up to three kinds of help by chance. 1 draw for each kind that the record
/// has, even if the owner still has that help.
void helpTargetedOwner(Reaction& run);

}  // namespace qel
