/*
 * Holds rage points and changes them by plain amounts or by rules, which turn an occasion and two
 * numbers into an amount. A change that doesn't apply returns no value.
 */
#include "qel/battle/core/Rage.h"

#include <algorithm>
#include <stdexcept>

#include "common/Number.h"

namespace qel {

Rage::Rage(double points, double maximum, double growth, const RageRules& rules)
    : growthRate(growth), _points(std::max(0.0, points)), _maximum(maximum) {
  if (maximum < 0) throw std::invalid_argument("Maximum rage point mustn't be negative!");
  _rules.reserve(rules.size());
  for (const auto& [occasion, factors] : rules) {
    // Missing factors count as 0, so a rule of just {5} gives 5 whatever x and y are.
    const auto factor = [&factors](std::size_t place) { return place < factors.size() ? factors[place] : 0; };
    _rules.push_back({occasion, factor(0), factor(1), factor(2)});
  }
}

std::optional<RageChange> Rage::damage(double amount) {
  if (amount < 0) return std::nullopt;
  const double before = points();
  _points = std::max(0.0, before - amount);
  // Holds the amount asked for and the real loss: taking 30 from 20 points gives 30, 20 and 0
  // left.
  return RageChange{amount, before - points(), points()};
}

std::optional<RageChange> Rage::recover(double amount) {
  if (amount < 0) return std::nullopt;
  const double grown = std::max(0.0, floorFixed(amount * growthRate.value()));
  const double before = points();
  _points = before + grown;
  return RageChange{grown, points() - before, points()};
}

// A rule with 5 fixed and 100 for x gives 30 at x = 0.25, before recover() applies the growth
// rate. An unknown rule, or a sum of 0 or less, changes nothing.
std::optional<RageChange> Rage::apply(std::string_view rule, double x, double y) {
  const auto found = std::ranges::find(_rules, rule, &Rule::occasion);
  if (found == _rules.end()) return std::nullopt;
  const double increase = found->fixed + found->perX * x + found->perY * y;
  return increase > 0 ? recover(increase) : std::nullopt;
}

}  // namespace qel
