#pragma once

namespace qel {

/// Constants of Sarvik's Run. Speeds are pixels a frame, with kFramesPerSecond.
namespace SarvikConfig {
// The size of Sarvik and of most enemies, in pixels.
inline constexpr double viewWidth = 105, viewHeight = 85;
// Pixels a frame: the street with everything that stands on it, and the enemies that run.
inline constexpr double bgSpeed = 14;
inline constexpr double ninjaSpeed = 19;
inline constexpr double wolfSpeed = 8;
// A factor for the speed of wolves and eagles, which move between the two halves of the street.
inline constexpr double speedHorizontal = 0.6;
// Energy that sets off the unique skill.
inline constexpr int skillCondition = 3;
inline constexpr double scoreCoefficient = 1;
// Seconds after the unique skill in which nothing hurts Sarvik.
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
