#pragma once

#include <cstddef>

namespace qel {

/// One of a list by chance; the list must hold something. One draw.
template <class Random, class List>
decltype(auto) oneOf(Random& random, const List& list) {
  return list.at(static_cast<std::size_t>(random.random(static_cast<int>(list.size()))) - 1);
}

}  // namespace qel
