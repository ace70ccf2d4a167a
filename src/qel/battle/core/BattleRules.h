#pragma once

#include <cstddef>

/// Every number that balances battles, in one place. `tool-balance` shows what a change does.
/// Energy counts 1000 a point, time is in milliseconds of battle time.
namespace qel::rules {

inline constexpr int kFramesPerSecond = 30;
inline constexpr double kFrame = 1000.0 / kFramesPerSecond;

// Damage. A ratio of attack and defence never lets defence swallow a hit, and reads alike at every level.
inline constexpr double kMinAttackRate = 0.1;
// The factors of all rates together stay between these two.
inline constexpr double kMinDamageFactor = 0.2;
inline constexpr double kMaxDamageFactor = 5;
// More damage for every teammate of this wave that has fallen: comebacks.
inline constexpr double kLastStand = 0.2;
// Less damage behind a living teammate of the same lane: guards matter.
inline constexpr double kCover = 0.25;
inline constexpr double kCritDamage = 2;
inline constexpr double kBlockedShare = 0.3;
inline constexpr double kMaxBlockedShare = 0.8;
inline constexpr double kMaxBlockChance = 0.75;
// Of a hit, by absorption and by reflection.
inline constexpr double kMaxReturned = 0.5;

// The plain skills: factors of the cards by cost, and of the unique skill.
inline constexpr double kRegularFactor = 1;
inline constexpr double kCardFactors[3] = {1.5, 2.2, 3.1};
inline constexpr double kUniqueFactor = 7.5;
inline constexpr double kRunTime = 360;
inline constexpr double kHitTime = 660;
inline constexpr double kPlainDuration = 1000;
inline constexpr double kCutInTime = 500;

// Energy
inline constexpr double kStartEnergy = 4500;
inline constexpr double kEnergyCapacity = 10000;
inline constexpr double kEnergyPerFrame = 25;
// To the player whose fighter fell.
inline constexpr double kEnergyForDeath = 2000;
inline constexpr double kNumbedCost = 1000;
inline constexpr double kCardCosts[3] = {1000, 2000, 3000};

// Rage
inline constexpr double kMaxRage = 1000;

/// Cards that each of so many fighters shows: few who are left show more.
constexpr int cardWindows(std::ptrdiff_t fighters) { return fighters >= 5 ? 1 : fighters >= 3 ? 2 : 3; }

// Combos
// Time for the next tap, from a card's start.
inline constexpr double kComboBar = 2000;
// A unique skill opens the bar this long before its end.
inline constexpr double kUniqueBarLead = 1100;
// Between two skills, and before play resumes after a combo.
inline constexpr double kComboGap = 300;
// After a combo only the rival may open the next.
inline constexpr double kRivalOnly = 1200;
inline constexpr double kPerfectFrom = 900, kPerfectTo = 1300;
inline constexpr double kGoodFrom = 500, kGoodTo = 1700;
inline constexpr double kPerfectBonus = 0.15, kGoodBonus = 0.05;
inline constexpr double kMaxComboBonus = 0.6;
inline constexpr double kNetworkGrace = 150;
// Energy for cutting into the rival's combo.
inline constexpr double kBreakCost = 3000;
inline constexpr double kStealDelay = 500;

// Waves
inline constexpr double kReadyPrompt = 2500;
inline constexpr double kDangerWarning = 1700;
inline constexpr double kFightersEnter = 1500;
inline constexpr double kSpawnAnimation = 1000;
// Of a wave, whatever its data say.
inline constexpr double kLongestShow = 60000;
inline constexpr double kFirstStep = 1;
// With which later waves of rivals are favoured. They come with no more energy than a battle begins with, and are to be
// as hard to beat as if the fallen had left them theirs.
inline constexpr double kLaterWaveBonus = 0.08;
// A summoned hero card.
inline constexpr double kSpawnDuration = 600;
inline constexpr double kSpawnCooldown = 3000;
inline constexpr int kHeroCardSlots = 2;

// Turn-based battles
inline constexpr double kTurnEnergy = 4000;
// What the second player starts with beside it.
inline constexpr double kSecondPlayerEnergy = 2000;

// The end of everything: no configuration keeps a battle running longer.
inline constexpr double kLongestBattle = 20 * 60 * 1000;

}  // namespace qel::rules
