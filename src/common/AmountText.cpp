#include "common/AmountText.h"

#include <algorithm>
#include <limits>

#include "common/Number.h"

namespace qel {

std::string amountText(std::int64_t amount) {
  // The smallest number has no positive counterpart.
  if (amount < 0) return "-" + amountText(-std::max(amount, -std::numeric_limits<std::int64_t>::max()));
  if (amount >= 10'000'000) return numberText(static_cast<double>(amount / 100'000) / 10) + "M";
  std::string digits = std::to_string(amount);
  for (std::size_t at = digits.size(); at > 3;) {
    at -= 3;
    // A thin blank keeps long numbers readable and short.
    digits.insert(at, "\u2009");
  }
  return digits;
}

}  // namespace qel
