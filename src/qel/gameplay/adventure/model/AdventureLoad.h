#pragma once

#include <cstdint>

namespace qel {

/// How fast one kind of goods comes onto the cart, and how much of it the cart holds.
struct AdventureRate {
  // What one cycle brings.
  double amount = 0;
  // Seconds that a cycle lasts.
  std::int64_t seconds = 0;
  // How much of these goods the cart holds.
  double most = 0;
  // What each cycle brings in addition when it ends while the Road Show's screen is open, as a share of `amount`.
  double bonus = 0;
};

/// The time in which the Road Show's screen is open and earns a bonus, in server seconds; both 0 for never.
struct AdventureWatch {
  std::int64_t from = 0, until = 0;
};

/// How much of one kind of goods lay on the cart at a time, in server seconds. The amount grows by whole cycles counted
/// from that time, so the result is the same however often it is worked out or saved meanwhile.
struct AdventureLoad {
  double amount = 0;
  std::int64_t time = 0;

  AdventureLoad at(std::int64_t now, const AdventureRate& rate, const AdventureWatch& watch = {}) const;
};

}  // namespace qel
