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

/// What a change of rage came to: asked for, really changed, points afterwards.
struct RageChange {
  double raw = 0;
  double eft = 0;
  double val = 0;
  FIELDS(raw, eft, val)
};

/// Up to three factors: a fixed amount, one for each x and one for each y that the occasion measures.
using RageRules = std::map<std::string, std::vector<double>>;

/// A fighter's rage. Full rage fires the unique skill.
class Rage {
 public:
  Rage(double points, double maximum, double growth, const RageRules& rules);

  double points() const { return std::min(_points, _maximum); }
  double maximum() const { return _maximum; }
  bool isFull() const { return _points >= _maximum; }
  double ratio() const { return isFull() ? 1 : points() / _maximum; }
  void setPoints(double points) { _points = std::max(0.0, points); }

  /// Without the growth rate; nothing comes of a negative amount.
  std::optional<RageChange> damage(double amount);
  /// Times the growth rate, taken down to a whole number.
  std::optional<RageChange> recover(double amount);
  /// What an occasion gives by its rule; nothing without a rule or a gain.
  std::optional<RageChange> apply(std::string_view rule, double x = 0, double y = 0);

  AttributeNumber growthRate;

 private:
  double _points;
  double _maximum;
  // Few, and asked for all the time.
  struct Rule {
    std::string occasion;
    double fixed, perX, perY;
  };
  std::vector<Rule> _rules;
};

}  // namespace qel
