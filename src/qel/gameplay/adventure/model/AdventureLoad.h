#pragma once

#include <cstdint>

namespace qel {

/// How one kind of goods piles up on the cart.
struct AdventureRate {
  // What one cycle brings.
  double amount = 0;
  // How long a cycle lasts.
  std::int64_t seconds = 0;
  // What the cart holds of it.
  double most = 0;
  // More of each cycle that ends while the player watches, as a share.
  double bonus = 0;
};

/// While the player watches and that still counts, in server seconds; both ends 0 for never.
struct AdventureWatch {
  std::int64_t from = 0, until = 0;
};

/// What lay there at a moment. It grows by whole cycles counted from that moment, so however often somebody looks or
/// writes it down meanwhile, it comes to the same.
struct AdventureLoad {
  double amount = 0;
  std::int64_t time = 0;

  AdventureLoad at(std::int64_t now, const AdventureRate& rate, const AdventureWatch& watch = {}) const;
};

}  // namespace qel
