#pragma once

#include <cstdint>
#include <vector>

#include "common/Random.h"

namespace qel {

/// How likely each player of a list is to win the evening. Simulates many evenings, with random results for battles.
class RuxOdds {
 public:
  /// `strengths` has RuxEvening::Entrant::strength of each player.
  RuxOdds(std::vector<double> strengths, std::uint64_t seed);

  // How surely the stronger side wins with one hero and with three, see Neighbours::chance(). Measured on real fights:
  // three heroes leave less to luck.
  static constexpr double kOneSharpness = 5, kThreeSharpness = 10;
  static constexpr int kEvenings = 1000;
  /// Simulates so many evenings more; true once all kEvenings are done.
  bool play(int evenings);
  /// Each player's chance to win, from 0 to 1, in the order of the strengths.
  std::vector<double> chances() const;

 private:
  /// Simulates a fight: the share of health that `one` keeps, from 0 to 1; 0 for a defeat.
  double simulateFight(std::size_t one, std::size_t other, double sharpness);
  /// Simulates an evening, and returns the winner's index in `_strengths`.
  std::size_t simulateEvening();

  // Each player's usual strength, and the strength in the evening that is being simulated.
  std::vector<double> _strengths, _strengthsTonight;
  std::vector<int> _won;
  std::vector<double> _points;
  std::vector<std::size_t> _order;
  GeneralRandom _random;
  int _played = 0;
};

}  // namespace qel
