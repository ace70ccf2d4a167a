#pragma once

#include "qel/battle/core/skill/SkillKit.h"

/// Effects that fighters of the myth map have, and what its two heroes, Dovan and Hestrel, have in common: they daze
/// enemies, hit dazed ones harder, and share their shields. Most effects happen only if the skill has a number for
/// them, which the buffs of the table "MythBuff" can add.
namespace qel {

// --- effects for any skill of the map. With the number 0 an effect is left out.

/// Dazes the unit by this chance. Then the actor gets rage, and its player energy points. 1 draw.
void applyBuffMythDaze(Run& run, Unit& unit, double chance, double rage, double energy);
/// Makes a dazed unit take more damage for six minutes, by this chance. 1 draw if the unit is dazed.
void applyBuffMaim(Run& run, Unit& unit, double chance);
/// Gives the actor rage if the unit is dazed already.
void applyBuffDazeRPUp(Run& run, const Unit& unit, double rage);
/// Makes a fighter reflect damage and take less of it. This comes with some shields.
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

/// Gives a shield, and the reflection and damage reduction that the skill's row adds to it. giveBareMythShield() gives
/// only the shield, strengthenMythShield() only what is added.
void giveMythShield(Run& run, Unit& unit, double value);
void giveBareMythShield(Run& run, Unit& unit, double value);
void strengthenMythShield(Run& run, Unit& unit);
/// Compares the actor's shield with that of each teammate that has the tag `mark`. The one with less gets the
/// difference.
void balanceMythShields(Cast& cast, double ownShield, const char* mark);

/// By chance dazes the target, as each card of Dovan and Hestrel does.
void applyCardDaze(Cast& cast);
/// Raises the damage against dazed targets, and adds a share of the actor's shield. With `showThump` the word for
/// raised damage appears.
void addMythBonuses(Cast& cast, Damage& damage, const UnitSnapshot& self, double shieldShare, bool showThump = true);

/// To be called before skills that aim at the owner of `run`, which may get up to three helpful buffs by chance. 1 draw
/// for each kind of buff that the skill's row has, even if the owner has that buff already.
void helpTargetedOwner(Reaction& run);

}  // namespace qel
