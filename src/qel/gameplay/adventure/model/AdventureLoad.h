#pragma once

#include <cstdint>

namespace qel {

/// How one kind of goods piles up on the cart.
struct AdventureRate {
  // What one cycle brings.
  double amount = 0;
  // How long a cycle lasts.
  std::int64_t seconds = 0;
  // How much of these goods the cart holds.
  double most = 0;
  // What each cycle that ends while the player watches brings more, as a share of `amount`.
  double bonus = 0;
};

/// When the player watches and gets the bonus for it, in server seconds; both 0 for never.
struct AdventureWatch {
  std::int64_t from = 0, until = 0;
};

/// How much of one kind of goods lay on the cart at a moment. It grows by whole cycles counted from that moment, so the
/// result is the same however often it is worked out or saved meanwhile.
struct AdventureLoad {
  double amount = 0;
  std::int64_t time = 0;

  AdventureLoad at(std::int64_t now, const AdventureRate& rate, const AdventureWatch& watch = {}) const;
};

}  // namespace qel
