#pragma once

#include <cstddef>
#include <utility>

#include "common/Random.h"

namespace qel {

/// Every order is equally likely. One draw for each entry but the first.
template <class List>
void shuffle(List& list, GeneralRandom& random) {
  for (std::size_t left = list.size(); left > 1; --left)
    std::swap(list[left - 1], list[static_cast<std::size_t>(random.random(static_cast<int>(left))) - 1]);
}

}  // namespace qel
