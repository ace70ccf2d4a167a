#pragma once

#include <algorithm>
#include <cstdint>
#include <random>
#include <vector>

namespace qel {

/// How well a simulated player reacts. He is never exactly in time, and sometimes makes a mistake.
struct PlayerSkill {
  // The standard deviation of his timing, in seconds.
  double error;
  // The share of his actions that are mistakes, from 0 to 1.
  double slips;
  // Seconds until he reacts.
  double reaction;
};
inline constexpr PlayerSkill kClumsy{0.09, 0.04, 0.42};
inline constexpr PlayerSkill kFair{0.06, 0.02, 0.30};
inline constexpr PlayerSkill kGood{0.035, 0.006, 0.20};

/// Random numbers for a simulated player, apart from those of the game.
class SkillRandom {
 public:
  SkillRandom(const PlayerSkill& skill, int seed) : _skill(skill), _engine(static_cast<std::uint64_t>(seed)) {}
  /// By how many seconds the player's next action comes too late; less than 0 when it comes too early.
  double late() { return _skill.error * std::normal_distribution<>()(_engine); }
  /// Whether the player's next action is a mistake.
  bool slips() { return chance(_skill.slips); }
  bool chance(double share) { return std::uniform_real_distribution<>()(_engine) < share; }

 private:
  const PlayerSkill& _skill;
  std::mt19937_64 _engine;
};

/// The median of what so many plays return; each gets its number as a seed.
template <class Play>
double medianOf(int plays, Play play) {
  std::vector<double> all;
  for (int seed = 1; seed <= plays; ++seed) all.push_back(play(seed));
  std::ranges::sort(all);
  return all[all.size() / 2];
}

}  // namespace qel
