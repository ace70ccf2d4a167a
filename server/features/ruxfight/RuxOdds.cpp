#include "server/features/ruxfight/RuxOdds.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/Number.h"
#include "qel/gameplay/ruxfight/model/RuxFightPlan.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

namespace {

// How much a player's strength differs from evening to evening, by luck or by heroes who suit this mode. Measured on
// real evenings.
constexpr double kStrengthSpread = 0.07;
// The share of health that a victor keeps against an equal, and how much more against a weaker rival.
constexpr double kHealthLeft = 0.49, kHealthLeftByLead = 0.4;
constexpr std::size_t kFinalists = 8;

}  // namespace

RuxOdds::RuxOdds(std::vector<double> strengths, std::uint64_t seed)
    : _strengths(std::move(strengths)),
      _strengthsTonight(_strengths.size()),
      _won(_strengths.size()),
      _order(_strengths.size()),
      _random(seed) {}

bool RuxOdds::play(int evenings) {
  if (_strengths.size() < kFinalists) return true;
  for (; evenings > 0 && _played < kEvenings; --evenings, ++_played) ++_won[simulateEvening()];
  return _played >= kEvenings;
}

std::vector<double> RuxOdds::chances() const {
  std::vector<double> chances;
  for (const int won : _won) chances.push_back(_played ? static_cast<double>(won) / _played : 0);
  return chances;
}

double RuxOdds::simulateFight(std::size_t one, std::size_t other, double sharpness) {
  if (_random.rand() >= Neighbours::chance(_strengthsTonight[one], _strengthsTonight[other], sharpness)) return 0;
  return std::clamp(
      kHealthLeft + kHealthLeftByLead * std::log(_strengthsTonight[one] / std::max(_strengthsTonight[other], 1.0)),
      0.05, 1.0);
}

std::size_t RuxOdds::simulateEvening() {
  _points.assign(_strengths.size(), 0);
  // The sum of three random numbers makes a bell curve, with a deviation of a half.
  for (std::size_t i = 0; i < _strengthsTonight.size(); ++i)
    _strengthsTonight[i] =
        _strengths[i] * std::exp(2 * kStrengthSpread * (_random.rand() + _random.rand() + _random.rand() - 1.5));
  for (std::size_t i = 0; i < _order.size(); ++i) _order[i] = i;
  // Players with equal points meet at random: a fraction of a point decides it, and counts for nothing else.
  const auto rank = [this] {
    for (double& points : _points) points = floorFixed(points) + _random.rand() * 0.99;
    std::ranges::sort(_order, [this](std::size_t a, std::size_t b) { return _points[a] > _points[b]; });
  };
  for (int round = 1; round <= RuxFightPlan::kFristMatchMaxRound; ++round) {
    rank();
    for (std::size_t i = 0; i + 1 < _order.size(); i += 2) {
      std::size_t winner = _order[i], loser = _order[i + 1];
      double kept = simulateFight(winner, loser, kOneSharpness);
      if (kept <= 0) {
        std::swap(winner, loser);
        kept = kHealthLeft;
      }
      _points[winner] += 20 + 10 * kept;
      _points[loser] += 10 * (1 - kept);
    }
  }
  rank();
  std::vector<std::size_t> left;
  for (const std::size_t place : {0, 7, 3, 4, 2, 5, 1, 6}) left.push_back(_order[place]);
  while (left.size() > 1) {
    std::vector<std::size_t> winners;
    for (std::size_t i = 0; i < left.size(); i += 2)
      winners.push_back(simulateFight(left[i], left[i + 1], kThreeSharpness) > 0 ? left[i] : left[i + 1]);
    left = std::move(winners);
  }
  return left.front();
}

}  // namespace qel
