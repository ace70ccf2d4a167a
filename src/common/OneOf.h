#pragma once

#include <cstddef>

namespace qel {

/// A random element of a list, which must not be empty. Takes one number from `random`.
template <class Random, class List>
decltype(auto) oneOf(Random& random, const List& list) {
  return list.at(static_cast<std::size_t>(random.random(static_cast<int>(list.size()))) - 1);
}

}  // namespace qel
