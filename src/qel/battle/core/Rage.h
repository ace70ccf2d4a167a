#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "common/Fields.h"
#include "qel/battle/core/AttributeNumber.h"
#include "qel/battle/core/BattleRules.h"

namespace qel {

/// A change of rage: `raw` is what was asked for, `eft` what really changed, `val` the rage afterwards.
struct RageChange {
  double raw = 0;
  double eft = 0;
  double val = 0;
  FIELDS(raw, eft, val)
};

/// For each occasion, such as "killing", up to three numbers: a fixed amount, and factors for the numbers x and y that
/// come with the occasion.
using RageRules = std::map<std::string, std::vector<double>>;

/// A fighter's rage. The unique skill can be used when rage is full.
class Rage {
 public:
  Rage(double points, double maximum, double growth, const RageRules& rules);

  double points() const { return std::min(_points, _maximum); }
  double maximum() const { return _maximum; }
  bool isFull() const { return _points >= _maximum; }
  double ratio() const { return isFull() ? 1 : points() / _maximum; }
  void setPoints(double points) { _points = std::max(0.0, points); }

  /// Takes rage away, without the growth rate. Nothing happens for a negative amount.
  std::optional<RageChange> damage(double amount);
  /// Adds the amount times the growth rate, rounded down.
  std::optional<RageChange> recover(double amount);
  /// Adds the rage that the fighter's rule for this occasion gives. Null when there is no such rule or it gives
  /// nothing.
  std::optional<RageChange> apply(std::string_view rule, double x = 0, double y = 0);

  AttributeNumber growthRate;

 private:
  double _points;
  double _maximum;
  // A vector, because there are few rules and they are looked up all the time.
  struct Rule {
    std::string occasion;
    double fixed, perX, perY;
  };
  std::vector<Rule> _rules;
};

}  // namespace qel
