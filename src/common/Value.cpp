/*
 * Keeps null, booleans, numbers and texts of up to 14 bytes inside the 16 bytes of a Value, and
 * longer texts, lists and maps in a counted Block. Copying only raises the count. The methods that
 * change a list or map go through prepareToWrite(), which first gives this Value a block of its
 * own with enough room. Pointers and references to elements therefore hold only until the next
 * write to their container. Reading a wrong kind or a missing element gives null, the fallback or
 * something empty instead of an exception.
 */
#include "common/Value.h"

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <new>
#include <random>
#include <stdexcept>

#include "common/Number.h"
#include "common/ValueBlock.h"

namespace qel {
namespace {

// Failed lookups return this object, so they can be chained: in value["a"]["b"], a missing "a"
// gives kNull, and looking up "b" in that gives kNull again.
const Value kNull;

// In maps with fewer members, comparing every key is faster than hashing.
constexpr std::uint32_t kIndexFrom = 12;

/// The seed differs from run to run, so that nobody can send many names with the same hash to slow the server down.
std::uint32_t hashOf(std::string_view text) {
  static const std::uint64_t seed = [] {
    std::random_device source;
    return std::uint64_t{source()} << 32 | source();
  }();
  // The last word is filled up with zeros, so the length is mixed in to tell "a" from "a" followed
  // by a zero byte.
  std::uint64_t hash = text.size();
  for (std::size_t at = 0; at < text.size(); at += 8) {
    std::uint64_t word = 0;
    std::memcpy(&word, text.data() + at, std::min<std::size_t>(8, text.size() - at));
    // The seed comes in each time, because a long row of zeros would turn the hash into 0.
    hash ^= word ^ seed;
    hash = (hash & 0xffffffff) * (hash >> 32);
  }
  return static_cast<std::uint32_t>(hash ^ hash >> 32);
}

}  // namespace

Value::Block* Value::Block::make(std::size_t elementSize, std::size_t capacity) {
  void* memory = std::malloc(sizeof(Block) + elementSize * capacity);
  if (!memory) throw std::bad_alloc();
  return new (memory) Block{1, 0, static_cast<std::uint32_t>(capacity), 0, nullptr};
}

// Frees memory only. The elements must have been destroyed before, as in release(), or moved
// elsewhere by their bytes, as in prepareToWrite().
void Value::Block::destroy(Block* block) {
  std::free(block->index);
  std::free(block);
}

template <class T>
T* Value::elements() const {
  return reinterpret_cast<T*>(block() + 1);
}

Value::Value(std::string_view text) {
  _kind = Kind::Text;
  // 14 bytes still fit, 15 need a Block. A short length can't be mistaken for kLong, which is 255.
  if (text.size() <= sizeof _bytes) {
    _small = static_cast<std::uint8_t>(text.size());
    if (!text.empty()) std::memcpy(_bytes, text.data(), text.size());
    return;
  }
  Block* block = Block::make(1, text.size());
  block->size = static_cast<std::uint32_t>(text.size());
  std::memcpy(static_cast<void*>(block + 1), text.data(), text.size());
  _small = kLong;
  putBlock(block);
}

Value Value::list(std::initializer_list<Value> items) {
  Value list;
  // Called even without items, so that the result is an empty list and not null.
  list.prepareToWrite(Kind::List, items.size());
  for (const Value& item : items) list.push(item);
  return list;
}

Value Value::map(std::initializer_list<Member> members) {
  Value map;
  map.prepareToWrite(Kind::Map, members.size());
  for (const Member& member : members) map.set(member.name(), member.value);
  return map;
}

Value::Value(const Value& other) noexcept {
  std::memcpy(static_cast<void*>(this), &other, sizeof *this);
  // The count is a plain integer, so two threads must not copy or drop Values of the same unfrozen
  // block at once.
  if (onHeap() && block()->references != Block::kFrozen) ++block()->references;
}

Value::Value(Value&& other) noexcept {
  std::memcpy(static_cast<void*>(this), &other, sizeof *this);
  other._kind = Kind::Null;
}

// Swaps bytes with the parameter, which drops the old content when it is destroyed. As `other`
// holds its own reference, a Value may be assigned to itself or replaced by one of its own
// elements.
Value& Value::operator=(Value other) noexcept {
  unsigned char mine[sizeof *this];
  std::memcpy(mine, static_cast<void*>(this), sizeof mine);
  std::memcpy(static_cast<void*>(this), &other, sizeof mine);
  std::memcpy(static_cast<void*>(&other), mine, sizeof mine);
  return *this;
}

Value::~Value() {
  if (onHeap()) release();
}

// Gives up one reference but leaves the kind and the pointer as they were, so the caller must
// replace them or be the destructor. Nested lists and maps are released by the destructors of the
// elements.
void Value::release() noexcept {
  Block* block = this->block();
  if (block->references == Block::kFrozen || --block->references > 0) return;
  if (_kind == Kind::List) std::destroy_n(elements<Value>(), block->size);
  if (_kind == Kind::Map) std::destroy_n(elements<Member>(), block->size);
  Block::destroy(block);
}

// Null becomes an empty list or map. An unshared block with enough room is used as it is;
// otherwise the elements go into a new one. Growing at least doubles the size to keep repeated
// push() calls cheap: with 4 of 4 places taken, a room of 1 gives max(5, 8) = 8. A room of 0 only
// asks for an unshared block.
Value::Block* Value::prepareToWrite(Kind kind, std::size_t room) {
  const std::size_t elementSize = kind == Kind::List ? sizeof(Value) : sizeof(Member);
  if (_kind == Kind::Null) {
    putBlock(Block::make(elementSize, room));
    _kind = kind;
    return block();
  }
  if (_kind != kind) throw std::logic_error(kind == Kind::List ? "Value is no list" : "Value is no map");
  Block* old = block();
  const bool shared = old->references != 1;
  if (!shared && old->size + room <= old->capacity) return old;
  Block* fresh =
      Block::make(elementSize, room == 0 ? old->size : std::max(old->size + room, old->size * std::size_t{2}));
  fresh->size = old->size;
  // Elements may be moved by their bytes: a Value holds no pointer to itself.
  if (!shared) {
    std::memcpy(static_cast<void*>(fresh + 1), static_cast<void*>(old + 1), old->size * elementSize);
    // The index holds positions, not addresses, so it stays right in the new block. The copy of a
    // shared block starts without one, and find() builds it when needed.
    std::swap(fresh->index, old->index);
    std::swap(fresh->indexSize, old->indexSize);
    Block::destroy(old);
  } else {
    if (kind == Kind::List) {
      std::uninitialized_copy_n(elements<Value>(), old->size, reinterpret_cast<Value*>(fresh + 1));
    } else {
      std::uninitialized_copy_n(elements<Member>(), old->size, reinterpret_cast<Member*>(fresh + 1));
    }
    release();
  }
  putBlock(fresh);
  return fresh;
}

const Value* Value::find(std::string_view key) const {
  if (_kind != Kind::Map) return nullptr;
  Block* block = this->block();
  const Member* members = elements<Member>();
  if (block->size < kIndexFrom) {
    for (std::uint32_t i = 0; i < block->size; ++i)
      if (members[i].key.view() == key) return &members[i].value;
    return nullptr;
  }
  // The index was not built yet, or the map has grown since.
  if (block->indexSize < block->size * 2) {
    // 12 members get 64 slots, because 32 is less than 36. These last up to 32 members; with 33,
    // the next search builds 128. At least half of the slots are thus free during a search, so the
    // loop below meets an empty one and ends.
    std::uint32_t size = 32;
    while (size < block->size * 3) size *= 2;
    std::free(block->index);
    block->index = static_cast<std::uint32_t*>(std::calloc(size, sizeof(std::uint32_t)));
    block->indexSize = size;
    for (std::uint32_t i = 0; i < block->size; ++i) block->addToIndex(i, hashOf(members[i].key.view()));
  }
  for (std::uint32_t slot = hashOf(key) & (block->indexSize - 1); block->index[slot];
       slot = (slot + 1) & (block->indexSize - 1)) {
    const Member& member = members[block->index[slot] - 1];
    if (member.key.view() == key) return &member.value;
  }
  return nullptr;
}

const Value& Value::operator[](std::string_view key) const {
  const Value* found = find(key);
  return found ? *found : kNull;
}

const Value& Value::at(std::size_t index) const {
  return _kind == Kind::List && index < block()->size ? elements<Value>()[index] : kNull;
}

std::size_t Value::size() const { return _kind >= Kind::List ? block()->size : 0; }

double Value::number(double fallback) const {
  if (_kind == Kind::Number) return rawNumber();
  if (_kind == Kind::Text) return parseNumber(view()).value_or(fallback);
  return fallback;
}

std::int64_t Value::integer(std::int64_t fallback) const {
  // A double can't hold every whole number above this. Times 1000 it still fits, so seconds can become milliseconds.
  constexpr double kExact = std::int64_t{1} << 53;
  const double value = number(static_cast<double>(fallback));
  // NaN fails both comparisons and gives the fallback, as does 1e300; -2.7 becomes -2.
  return value >= -kExact && value <= kExact ? static_cast<std::int64_t>(value) : fallback;
}

// 5e9 gives 2146000000, but 1e300 gives the fallback, because integer() rejects it before the
// limit applies.
int Value::asInt(int fallback) const { return static_cast<int>(std::clamp(integer(fallback), -kIntLimit, kIntLimit)); }

std::string Value::text() const {
  if (_kind == Kind::Number) return numberText(rawNumber());
  return std::string(view());
}

// A short text is read from inside this very Value, so the view ends when the Value is changed,
// moved or destroyed, even if a copy lives on.
std::string_view Value::view() const {
  if (_kind != Kind::Text) return {};
  if (_small != kLong) return {reinterpret_cast<const char*>(_bytes), _small};
  return {elements<const char>(), block()->size};
}

bool Value::boolean(bool fallback) const { return _kind == Kind::Bool ? _small != 0 : fallback; }

Value::Items Value::items() const& {
  if (_kind != Kind::List) return {nullptr, nullptr};
  return {elements<Value>(), elements<Value>() + block()->size};
}

Value::Members Value::members() const& {
  if (_kind != Kind::Map) return {nullptr, nullptr};
  return {elements<Member>(), elements<Member>() + block()->size};
}

Value& Value::edit(std::string_view key) {
  // Comes before find(), so that the reference handed out lies in a block that no copy shares.
  prepareToWrite(Kind::Map, 0);
  if (const Value* found = find(key)) return const_cast<Value&>(*found);
  // Copies the key before the map grows, because the key may be a text inside this map.
  Member made(key, Value());
  Block* block = prepareToWrite(Kind::Map, 1);
  Member* member = new (elements<Member>() + block->size) Member(std::move(made));
  if (block->indexSize) block->addToIndex(block->size, hashOf(member->key.view()));
  ++block->size;
  return member->value;
}

// `value` holds its own reference, so map.set("a", map) makes edit() copy the shared block first,
// and no map comes to contain itself.
Value& Value::set(std::string_view key, Value value) { return edit(key) = std::move(value); }

void Value::push(Value value) {
  Block* block = prepareToWrite(Kind::List, 1);
  new (elements<Value>() + block->size++) Value(std::move(value));
}

Value& Value::editAt(std::size_t index) {
  // Null has size 0 and throws here, too. A map with enough members passes this check and fails in
  // prepareToWrite().
  if (index >= size()) throw std::out_of_range("Value has no element " + std::to_string(index));
  prepareToWrite(Kind::List, 0);
  return elements<Value>()[index];
}

void Value::eraseAt(std::size_t index) {
  if (_kind != Kind::List || index >= size()) return;
  Block* block = prepareToWrite(Kind::List, 0);
  Value* items = elements<Value>();
  // Each element moves down one place and leaves null behind, so only the last place remains to be
  // destroyed.
  for (std::size_t i = index + 1; i < block->size; ++i) items[i - 1] = std::move(items[i]);
  std::destroy_at(items + --block->size);
}

bool Value::erase(std::string_view key) {
  const Value* found = find(key);
  if (!found) return false;
  const auto* member = reinterpret_cast<const Member*>(reinterpret_cast<const char*>(found) - offsetof(Member, value));
  // Computed before prepareToWrite(), which may put the members into a new block. A missing key
  // has returned by now, without the cost of a copy.
  const auto position = static_cast<std::uint32_t>(member - elements<Member>());
  Block* block = prepareToWrite(Kind::Map, 0);
  Member* members = elements<Member>();
  std::destroy_at(members + position);
  --block->size;
  std::memmove(static_cast<void*>(members + position), static_cast<void*>(members + position + 1),
               (block->size - position) * sizeof(Member));
  // Has to follow the memmove, because the index asks for hashes by the new positions of the
  // members.
  if (block->indexSize)
    block->removeFromIndex(position, [&](std::uint32_t at) { return hashOf(members[at].key.view()); });
  return true;
}

bool Value::operator==(const Value& other) const {
  if (_kind != other._kind) return false;
  // Both are copies of the same value, and neither was changed.
  if (onHeap() && other.onHeap() && block() == other.block()) return true;
  switch (_kind) {
    case Kind::Null:
      return true;
    case Kind::Bool:
      return _small == other._small;
    case Kind::Number:
      return rawNumber() == other.rawNumber();
    case Kind::Text:
      return view() == other.view();
    case Kind::List:
      if (size() != other.size()) return false;
      for (std::size_t i = 0; i < size(); ++i)
        if (!(at(i) == other.at(i))) return false;
      return true;
    case Kind::Map:
      if (size() != other.size()) return false;
      // With equal sizes and no key twice, it is enough to find each member of this map in the
      // other one.
      for (const auto& [key, item] : members()) {
        const Value* match = other.find(key);
        if (!match || !(item == *match)) return false;
      }
      return true;
  }
  return false;
}

}  // namespace qel
