#pragma once

#include "common/Value.h"

namespace qel {

/// The shared memory behind a long text, a list or a map; its elements follow it. Only Value and JsonBuilder know it.
struct alignas(8) Value::Block {
  // The number of references of a block that is never freed or changed, see parseFrozenJson().
  static constexpr std::uint32_t kFrozen = 0xFFFFFFFF;

  std::uint32_t references;
  std::uint32_t size;
  std::uint32_t capacity;
  std::uint32_t indexSize;
  // The hash index of a large map, built by the first search. Open addressing: position + 1, or 0 in a free slot.
  std::uint32_t* index;

  static Block* make(std::size_t elementSize, std::size_t capacity);
  static void destroy(Block* block);

  /// Adds the member at `position` to the index. `hash` is that of its key.
  void addToIndex(std::uint32_t position, std::uint32_t hash) {
    std::uint32_t slot = hash & (indexSize - 1);
    while (index[slot]) slot = (slot + 1) & (indexSize - 1);
    index[slot] = position + 1;
  }
  /// Updates the index after the member at `position` was removed and those behind it have moved up.
  template <class HashAt>
  void removeFromIndex(std::uint32_t position, HashAt hashAt) {
    std::uint32_t gap = 0;
    for (std::uint32_t slot = 0; slot < indexSize; ++slot) {
      if (index[slot] == position + 1) gap = slot;
      if (index[slot] > position) --index[slot];
    }
    index[gap] = 0;
    // Members behind the gap may have been put there only because the slot was taken, so they are entered again.
    for (std::uint32_t slot = gap; index[slot = (slot + 1) & (indexSize - 1)];) {
      const std::uint32_t moved = std::exchange(index[slot], 0) - 1;
      addToIndex(moved, hashAt(moved));
    }
  }
};

}  // namespace qel
