#pragma once

#include <cstdint>
#include <vector>

#include "common/Random.h"

namespace qel {

/// How likely each of a list is to win the evening: it is played many times by lot, with nobody on stage.
class BillingOdds {
 public:
  /// `strengths` are those of everybody's ordinary heroes.
  BillingOdds(std::vector<double> strengths, std::uint64_t seed);

  static constexpr int kEvenings = 1000;
  /// So many more of them; true once all are played.
  bool play(int evenings);
  /// From 0 to 1, in the order of the strengths.
  std::vector<double> chances() const;

 private:
  /// What the first keeps of his health, from 0 to 1; 0 when he loses.
  double fight(std::size_t one, std::size_t other, double sharpness);
  std::size_t evening();

  std::vector<double> _strengths;
  std::vector<int> _won;
  std::vector<double> _points;
  std::vector<std::size_t> _order;
  GeneralRandom _random;
  int _played = 0;
};

}  // namespace qel
