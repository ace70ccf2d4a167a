#pragma once

#include "common/Value.h"

namespace qel {

/// The shared memory behind a long text, a list or a map; its elements follow it. Only Value and JsonBuilder know it.
struct alignas(8) Value::Block {
  static constexpr std::uint32_t kFrozen = 0xFFFFFFFF;  // read-only for ever, so nobody counts its holders

  std::uint32_t references;
  std::uint32_t size;
  std::uint32_t capacity;
  std::uint32_t indexSize;
  std::uint32_t* index;  // of a large map: open addressing, position + 1, built by the first look-up

  static Block* make(std::size_t elementSize, std::size_t capacity);
  static void destroy(Block* block);

  void enter(std::uint32_t position, std::uint32_t hash) {
    std::uint32_t slot = hash & (indexSize - 1);
    while (index[slot]) slot = (slot + 1) & (indexSize - 1);
    index[slot] = position + 1;
  }
};

}  // namespace qel
