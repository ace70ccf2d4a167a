#pragma once

namespace qel {

/// The factor that results when something grows by `share`, `times` times in a row: 0.1 and 2 give 1.21. It doesn't use
/// std::pow, because the last digit of that differs between systems, and client and server must compute the same
/// battle.
inline double compound(double share, int times) {
  double all = 1;
  for (int i = 0; i < times; ++i) all *= 1 + share;
  return all;
}

}  // namespace qel
