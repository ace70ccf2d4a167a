#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

namespace qel {

/// Untyped data as it comes from outside: server answers, config records, files.
///
/// A Value is null, a boolean, a number, a text, a list, or a map that keeps the order of its members. Copies are
/// cheap, because lists and maps are shared until one of the copies is changed. Inside the program, read it into a
/// struct (Fields.h) as soon as its shape is known.
class Value {
 public:
  enum class Kind : std::uint8_t { Null, Bool, Number, Text, List, Map };
  struct Member;

  Value() noexcept = default;
  Value(std::nullptr_t) noexcept {}
  template <class T, std::enable_if_t<std::is_arithmetic_v<T>, int> = 0>
  Value(T number) noexcept {
    if constexpr (std::is_same_v<T, bool>) {
      _kind = Kind::Bool;
      _small = number;
    } else {
      _kind = Kind::Number;
      putNumber(static_cast<double>(number));
    }
  }
  Value(std::string_view text);
  Value(const char* text) : Value(std::string_view(text)) {}
  Value(const std::string& text) : Value(std::string_view(text)) {}
  static Value list(std::initializer_list<Value> items = {});
  static Value map(std::initializer_list<Member> members = {});

  Value(const Value& other) noexcept;
  Value(Value&& other) noexcept;
  Value& operator=(Value other) noexcept;
  ~Value();

  Kind kind() const { return _kind; }
  bool isNull() const { return _kind == Kind::Null; }
  bool isBool() const { return _kind == Kind::Bool; }
  bool isNumber() const { return _kind == Kind::Number; }
  bool isText() const { return _kind == Kind::Text; }
  bool isList() const { return _kind == Kind::List; }
  bool isMap() const { return _kind == Kind::Map; }

  /// Neither null nor false. 0, "" and {} are present.
  bool present() const { return _kind != Kind::Null && !(_kind == Kind::Bool && !_small); }
  /// Whether the member `key` exists and is present().
  bool has(std::string_view key) const { return (*this)[key].present(); }
  /// Whether the member `key` exists, even if it is false or null.
  bool contains(std::string_view key) const { return find(key) != nullptr; }

  /// The member `key`, or null when there is none or this is no map.
  const Value& operator[](std::string_view key) const;
  const Value* find(std::string_view key) const;
  /// The element at `index`, counted from 0; null beyond the end.
  const Value& at(std::size_t index) const;
  /// The number of elements or members; 0 if this is no list or map.
  std::size_t size() const;
  bool empty() const { return size() == 0; }

  /// Numbers, also when written as text ("12").
  double number(double fallback = 0) const;
  /// Whole numbers, cut towards zero.
  std::int64_t integer(std::int64_t fallback = 0) const;
  /// Like integer(), but limited to +-kIntLimit, so that small numbers can still be added without an overflow.
  int asInt(int fallback = 0) const;
  static constexpr std::int64_t kIntLimit = 2'146'000'000;
  /// Text, also of numbers (12); "" for everything else.
  std::string text() const;
  /// The characters of a text without copying them; "" for everything that is no text.
  std::string_view view() const;
  bool boolean(bool fallback = false) const;

  /// for (const Value& item : value.items()), for (const auto& [key, item] : value.members())
  struct Items;
  struct Members;
  Items items() const&;
  Members members() const&;
  // Deleted because a loop over a temporary Value would read freed memory. Store the value in a variable first.
  Items items() && = delete;
  Members members() && = delete;

  /// Writing turns null into a map or a list. Other kinds throw: writing into a text is a mistake of ours.
  Value& set(std::string_view key, Value value);
  void push(Value value);
  bool erase(std::string_view key);
  void eraseAt(std::size_t index);
  /// The member or element itself, to be changed in place; a missing member is made as null.
  Value& edit(std::string_view key);
  Value& editAt(std::size_t index);

  /// Equal kind and content; the order of a map's members does not matter.
  bool operator==(const Value& other) const;

 private:
  friend class JsonBuilder;
  struct Block;

  void putNumber(double number) { std::memcpy(_bytes + 6, &number, sizeof number); }
  double rawNumber() const {
    double number;
    std::memcpy(&number, _bytes + 6, sizeof number);
    return number;
  }
  void putBlock(Block* block) { std::memcpy(_bytes + 6, &block, sizeof block); }
  Block* block() const {
    Block* block;
    std::memcpy(&block, _bytes + 6, sizeof block);
    return block;
  }
  bool onHeap() const { return _kind >= Kind::List || (_kind == Kind::Text && _small == kLong); }
  /// Makes this a list or map that no other Value shares, with space for `room` more elements.
  Block* prepareToWrite(Kind kind, std::size_t room);
  template <class T>
  T* elements() const;
  void release() noexcept;

  // The value of _small for a text that is too long for _bytes, so that it lies in a Block.
  static constexpr std::uint8_t kLong = 0xFF;

  alignas(8) Kind _kind = Kind::Null;
  // The value of a boolean, the length of a text that is short enough for _bytes, or kLong.
  std::uint8_t _small = 0;
  // A short text. Numbers and pointers to a Block use the last 8 bytes.
  unsigned char _bytes[14] = {};
};

static_assert(sizeof(Value) == 16);

struct Value::Member {
  Value key;
  Value value;
  Member() = default;
  template <class T>
  Member(std::string_view name, T&& content) : key(name), value(std::forward<T>(content)) {}
  std::string_view name() const { return key.view(); }
};

struct Value::Items {
  const Value* first;
  const Value* last;
  const Value* begin() const { return first; }
  const Value* end() const { return last; }
};

struct Value::Members {
  struct Iterator {
    const Member* at;
    std::pair<std::string_view, const Value&> operator*() const { return {at->key.view(), at->value}; }
    Iterator& operator++() { return ++at, *this; }
    bool operator!=(const Iterator& other) const { return at != other.at; }
  };
  const Member* first;
  const Member* last;
  Iterator begin() const { return {first}; }
  Iterator end() const { return {last}; }
};

}  // namespace qel
