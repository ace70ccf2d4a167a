#pragma once

#include <algorithm>
#include <cstdint>
#include <random>
#include <vector>

namespace qel {

/// Somebody who plays: never quite in time, and now and then quite wrong.
struct Hand {
  // Seconds, standard deviation
  double error;
  // Of all actions, from 0 to 1.
  double slips;
  double reaction;
};
inline constexpr Hand kClumsy{0.09, 0.04, 0.42};
inline constexpr Hand kFair{0.06, 0.02, 0.30};
inline constexpr Hand kGood{0.035, 0.006, 0.20};

/// The chance of a hand, apart from the game's.
class Nerves {
 public:
  Nerves(const Hand& hand, int seed) : _hand(hand), _engine(static_cast<std::uint64_t>(seed)) {}
  double late() { return _hand.error * std::normal_distribution<>()(_engine); }
  bool slips() { return chance(_hand.slips); }
  bool chance(double share) { return std::uniform_real_distribution<>()(_engine) < share; }

 private:
  const Hand& _hand;
  std::mt19937_64 _engine;
};

/// The middle one of what many plays bring.
template <class Play>
double middleOf(int plays, Play play) {
  std::vector<double> all;
  for (int seed = 1; seed <= plays; ++seed) all.push_back(play(seed));
  std::ranges::sort(all);
  return all[all.size() / 2];
}

}  // namespace qel
