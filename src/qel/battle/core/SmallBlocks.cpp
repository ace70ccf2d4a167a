// Small blocks of memory that were freed wait in lists by size for the next one. A battle takes and gives back hundreds
// of thousands of them, and the system's own lists hold only a few of each size.
//
// Sanitizers watch the memory themselves.
#if defined(__SANITIZE_ADDRESS__)
#define WATCHED
#elif defined(__has_feature)
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer) || __has_feature(memory_sanitizer)
#define WATCHED
#endif
#endif

#ifndef WATCHED
#include <malloc.h>

#include <cstddef>
#include <cstdlib>
#include <new>

namespace {

// What malloc gives for a request is a multiple of 16 and 8 more, so each list holds blocks of one such size.
constexpr std::size_t kStep = 16, kFirst = 24, kLists = 32;
// Bytes that wait in a list; what comes from other threads piles up no higher.
constexpr std::size_t kMost = 256 * 1024;

struct Block {
  Block* next;
};
struct List {
  Block* first = nullptr;
  // For so many more blocks; none before the thread's first one, and after its end.
  std::ptrdiff_t room = 0;
};
thread_local constinit List lists[kLists];

constexpr std::size_t listOf(std::size_t size) { return size <= kFirst ? 0 : (size - kFirst + kStep - 1) / kStep; }
/// Whole steps, so that a block fits whoever takes it from its list next.
constexpr std::size_t sizeIn(std::size_t place) { return kFirst + place * kStep; }

/// A thread opens its lists when the first block finds no room, and gives back what they hold.
struct Lists {
  Lists() {
    for (std::size_t place = 0; place < kLists; ++place) lists[place].room = kMost / sizeIn(place);
  }
  ~Lists() {
    for (List& list : lists) {
      list.room = 0;
      while (Block* block = list.first) {
        list.first = block->next;
        std::free(block);
      }
    }
  }
};

void* allocate(std::size_t size) {
  while (true) {
    if (void* block = std::malloc(size)) return block;
    const std::new_handler handler = std::get_new_handler();
    if (!handler) throw std::bad_alloc();
    handler();
  }
}

void* take(std::size_t size) {
  const std::size_t place = listOf(size);
  if (place >= kLists) return allocate(size);
  List& list = lists[place];
  if (!list.first) return allocate(sizeIn(place));
  Block* block = list.first;
  list.first = block->next;
  ++list.room;
  return block;
}

/// Apart, so that the usual way stays short.
[[gnu::noinline]] void giveToSystem(void* memory) noexcept {
  static thread_local Lists opened;
  static_cast<void>(opened);
  std::free(memory);
}

void giveBack(void* memory, std::size_t place) noexcept {
  if (place >= kLists || lists[place].room <= 0) return giveToSystem(memory);
  List& list = lists[place];
  Block* block = static_cast<Block*>(memory);
  block->next = list.first;
  list.first = block;
  --list.room;
}

}  // namespace

void* operator new(std::size_t size) { return take(size); }
void operator delete(void* memory) noexcept {
  if (memory) giveBack(memory, (malloc_usable_size(memory) - kFirst) / kStep);
}
void operator delete(void* memory, std::size_t size) noexcept {
  if (memory) giveBack(memory, listOf(size));
}
#endif
