#pragma once

namespace qel {

/// An activity in which something is saved while the player plays, such as MoneyBoxActivity. The home screen shows it
/// when there is more than before.
class Savings {
 public:
  virtual ~Savings() = default;
  virtual double getSaveAmount() const = 0;
};

}  // namespace qel
