#pragma once

namespace qel {

/// What fills by itself while one plays, such as a tin or a bowl. The foyer shows when there is more in it.
class Savings {
 public:
  virtual ~Savings() = default;
  virtual double getSaveAmount() const = 0;
};

}  // namespace qel
