#pragma once

#include <cstddef>

/// Every number that balances battles, in one place. `tool-balance` shows what a change does.
/// Energy counts 1000 a point, time is in milliseconds of battle time.
namespace qel::rules {

inline constexpr int kFramesPerSecond = 30;
inline constexpr double kFrame = 1000.0 / kFramesPerSecond;

// Damage is attack * attack / (attack + defence) times a factor. So defence never takes a whole hit, and a ratio of
// attack and defence means the same at every level. The attack rate never falls below kMinAttackRate.
inline constexpr double kMinAttackRate = 0.1;
// Limits for the factor that the damage rates of both fighters give together.
inline constexpr double kMinDamageFactor = 0.2;
inline constexpr double kMaxDamageFactor = 5;
// Added to a fighter's damage rate for each teammate that has fallen since the latest wave, to make comebacks possible.
inline constexpr double kBonusPerFallen = 0.2;
// Taken off the damage rate against a fighter behind a living teammate in the same lane, so that guards matter.
inline constexpr double kCover = 0.25;
// Factor for the damage of a critical hit.
inline constexpr double kCritDamage = 2;
// The share of its damage that a blocked hit loses, and the largest share that attributes can make of it.
inline constexpr double kBlockedShare = 0.3;
inline constexpr double kMaxBlockedShare = 0.8;
inline constexpr double kMaxBlockChance = 0.75;
// The largest share of a hit that absorption heals, and that reflection gives back.
inline constexpr double kMaxReturned = 0.5;

// Damage factors of plain skills: the regular attack, the three cards and the unique skill.
inline constexpr double kRegularFactor = 1;
inline constexpr double kCardFactors[3] = {1.5, 2.2, 3.1};
inline constexpr double kUniqueFactor = 7.5;
// How long a fighter runs to its target.
inline constexpr double kRunTime = 360;
// When a plain attack hits and when it ends, counted from its start, with the run.
inline constexpr double kHitTime = 660;
inline constexpr double kPlainDuration = 1000;
// How long the cut-in lasts that most unique skills begin with.
inline constexpr double kCutInTime = 500;

// --- energy
inline constexpr double kStartEnergy = 4500;
inline constexpr double kEnergyCapacity = 10000;
inline constexpr double kEnergyPerFrame = 25;
// What a player gets for each own fighter that falls.
inline constexpr double kEnergyForDeath = 2000;
// Added to the cost of a numbed fighter's cards.
inline constexpr double kNumbedCost = 1000;
inline constexpr double kCardCosts[3] = {1000, 2000, 3000};

// --- rage
inline constexpr double kMaxRage = 1000;

/// Number of cards that each fighter shows. The fewer fighters are left, the more cards each one shows.
constexpr int cardWindows(std::ptrdiff_t fighters) { return fighters >= 5 ? 1 : fighters >= 3 ? 2 : 3; }

// --- combos
// How long the bar stays open for the next tap. It opens when a card's skill starts.
inline constexpr double kComboBar = 2000;
// For a unique skill the bar opens this long before the skill ends.
inline constexpr double kUniqueBarLead = 1100;
// Shortest time from the start of a skill to the next one of the combo, and from the end of a combo to the next combo.
inline constexpr double kComboGap = 300;
// For this long after a combo only the rival may begin the next one.
inline constexpr double kRivalOnly = 1200;
// When a tap is perfect or good, counted from the opening of the bar.
inline constexpr double kPerfectFrom = 900, kPerfectTo = 1300;
inline constexpr double kGoodFrom = 500, kGoodTo = 1700;
// What a perfect or good tap adds to the damage of its skill and all later ones of the combo.
inline constexpr double kPerfectBonus = 0.15, kGoodBonus = 0.05;
inline constexpr double kMaxComboBonus = 0.6;
// A tap that comes this much too late still counts, since it may have come over the network.
inline constexpr double kNetworkGrace = 150;
// Energy that it costs to interrupt the rival's combo.
inline constexpr double kInterruptCost = 3000;
// Pause between the interruption of a combo and the unique skill that follows it.
inline constexpr double kInterruptPause = 500;

// --- waves
// How long the prompt to get ready stands after the first waves have entered. The fight begins after it.
inline constexpr double kReadyPrompt = 2500;
// How long the warning of a dangerous wave lasts.
inline constexpr double kDangerWarning = 1700;
// How long the first waves take to enter.
inline constexpr double kFightersEnter = 1500;
// How long a fighter's entrance is animated, and how long later waves take to enter.
inline constexpr double kSpawnAnimation = 1000;
// The longest time that the show before or after a wave may take, and the preparation of a turn, whatever the data say.
inline constexpr double kLongestShow = 60000;
// From the start of the battle until the first wave comes.
inline constexpr double kFirstWaveDelay = 1;
// Bonus for the fighters of the computer's later waves. It makes up for the energy that one wave doesn't leave to the
// next.
inline constexpr double kLaterWaveBonus = 0.08;
// How long a hero takes to enter by a card, and the time until the next hero card may be played.
inline constexpr double kSpawnDuration = 600;
inline constexpr double kSpawnCooldown = 3000;
// How many hero cards a player sees at once.
inline constexpr int kHeroCardSlots = 2;

// --- turn-based battles
// Energy that a player gets at the start of each own turn.
inline constexpr double kTurnEnergy = 4000;
// Energy that the second player has on top in the first turn.
inline constexpr double kSecondPlayerEnergy = 2000;

// No battle lasts longer, whatever its configuration says.
inline constexpr double kLongestBattle = 20 * 60 * 1000;

}  // namespace qel::rules
