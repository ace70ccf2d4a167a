#pragma once

namespace qel {

/// What holds for every run through the folded street. Steps are pixels a frame.
namespace SarvikConfig {
inline constexpr double viewWidth = 105, viewHeight = 85;  // of everybody on the street
inline constexpr double bgSpeed = 14;                      // what stands on the street
inline constexpr double ninjaSpeed = 19;
inline constexpr double wolfSpeed = 8;
inline constexpr double speedHorizontal = 0.6;  // of steps from one half of the street to the other
inline constexpr int skillCondition = 3;        // lamps for the Showpiece
inline constexpr double scoreCoefficient = 1;
inline constexpr double invincibleCD = 1.5;  // seconds after the Showpiece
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
