#pragma once

namespace qel {

/// What holds for every run through the folded street. Steps are pixels a frame.
namespace SarvikConfig {
// Of everybody on the street.
inline constexpr double viewWidth = 105, viewHeight = 85;
// What stands on the street.
inline constexpr double bgSpeed = 14;
inline constexpr double ninjaSpeed = 19;
inline constexpr double wolfSpeed = 8;
// Of steps from one half of the street to the other.
inline constexpr double speedHorizontal = 0.6;
// Lamps for the Showpiece.
inline constexpr int skillCondition = 3;
inline constexpr double scoreCoefficient = 1;
// Seconds after the Showpiece.
inline constexpr double invincibleCD = 1.5;
}  // namespace SarvikConfig

enum class SarvikModelState { kNone, kRun, kDie, kJump, kUnigue };
enum class SarvikModelType {
  kPlayer,
  kEnemyNinja,
  kWolf,
  kEnemyEave,
  kEnemyEagle,
  kOwnerProtectionCover,
  kOwnerReward,
  kRewardCoin,
  kRewardDiamond
};

}  // namespace qel
