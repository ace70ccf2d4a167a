#pragma once

namespace qel {

/// Base of activities in which gold or diamonds are saved while the player plays, such as MoneyBoxActivity. The home
/// screen shows when more was saved.
class Savings {
 public:
  virtual ~Savings() = default;
  virtual double getSaveAmount() const = 0;
};

}  // namespace qel
