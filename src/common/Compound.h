#pragma once

namespace qel {

/// What 1 becomes when it grows by this share so many times: a tenth, twice, makes 1.21. The last digit of std::pow
/// differs between systems, and client and server fight by these numbers.
inline double compound(double share, int times) {
  double all = 1;
  for (int i = 0; i < times; ++i) all *= 1 + share;
  return all;
}

}  // namespace qel
