#include "qel/battle/core/Rage.h"

#include <stdexcept>

#include "common/Number.h"

namespace qel {

Rage::Rage(double points, double maximum, double growth, RageRules rules)
    : growthRate(growth), _points(std::max(0.0, points)), _maximum(maximum), _rules(std::move(rules)) {
  if (maximum < 0) throw std::invalid_argument("Maximum rage point mustn't be negative!");
}

std::optional<RageChange> Rage::damage(double amount) {
  if (amount < 0) return std::nullopt;
  const double before = points();
  _points = std::max(0.0, before - amount);
  return RageChange{amount, before - points(), points()};
}

std::optional<RageChange> Rage::recover(double amount) {
  if (amount < 0) return std::nullopt;
  const double grown = std::max(0.0, floorFixed(amount * growthRate.value()));
  const double before = points();
  _points = before + grown;
  return RageChange{grown, points() - before, points()};
}

std::optional<RageChange> Rage::apply(std::string_view rule, double x, double y) {
  const auto found = _rules.find(std::string(rule));
  if (found == _rules.end()) return std::nullopt;
  const std::vector<double>& factors = found->second;
  double increase = factors.empty() ? 0 : factors[0];
  if (factors.size() > 1) increase += factors[1] * x;
  if (factors.size() > 2) increase += factors[2] * y;
  return increase > 0 ? recover(increase) : std::nullopt;
}

}  // namespace qel
