#pragma once

#include "common/Value.h"

namespace qel {

/// The shared memory behind a long text, a list or a map; its elements follow it. Only Value and JsonBuilder know it.
struct alignas(8) Value::Block {
  // read-only for ever, so nobody counts its holders.
  static constexpr std::uint32_t kFrozen = 0xFFFFFFFF;

  std::uint32_t references;
  std::uint32_t size;
  std::uint32_t capacity;
  std::uint32_t indexSize;
  // Of a large map: open addressing, position + 1, built by the first look-up.
  std::uint32_t* index;

  static Block* make(std::size_t elementSize, std::size_t capacity);
  static void destroy(Block* block);

  void enter(std::uint32_t position, std::uint32_t hash) {
    std::uint32_t slot = hash & (indexSize - 1);
    while (index[slot]) slot = (slot + 1) & (indexSize - 1);
    index[slot] = position + 1;
  }
  /// The member at `position` has gone, and those behind it have moved up.
  template <class HashAt>
  void leave(std::uint32_t position, HashAt hashAt) {
    std::uint32_t gap = 0;
    for (std::uint32_t slot = 0; slot < indexSize; ++slot) {
      if (index[slot] == position + 1) gap = slot;
      if (index[slot] > position) --index[slot];
    }
    index[gap] = 0;
    // Whoever had to step aside for it may stand in the gap now.
    for (std::uint32_t slot = gap; index[slot = (slot + 1) & (indexSize - 1)];) {
      const std::uint32_t moved = std::exchange(index[slot], 0) - 1;
      enter(moved, hashAt(moved));
    }
  }
};

}  // namespace qel
