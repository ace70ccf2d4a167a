#include "common/Json.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <memory>
#include <mutex>
#include <new>
#include <vector>

#define RAPIDJSON_HAS_STDSTRING 0
#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>

#include "common/Number.h"
#include "common/Utf8.h"
#include "common/ValueBlock.h"

namespace qel {

/// Builds a Value from the parser's events. Finished values are on a stack; a list or map takes its elements from there
/// by copying their bytes.
class JsonBuilder : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, JsonBuilder> {
 public:
  JsonBuilder(bool frozen, const JsonLimits& limits) : _frozen(frozen), _limits(limits) { grow(); }
  JsonBuilder(const JsonBuilder&) = delete;
  JsonBuilder& operator=(const JsonBuilder&) = delete;
  ~JsonBuilder() {
    // The values that are left over after a text with errors.
    std::destroy(_first, _end);
    std::free(_first);
  }

  bool Null() { return add(); }
  bool Bool(bool value) { return add(value); }
  /// The parser hands over the digits, because its own reading of numbers takes 0e30 for anything, and crashes at a
  /// fraction that begins with 350 zeros.
  bool RawNumber(const char* text, rapidjson::SizeType length, bool) {
    double number = 0;
    _numberFits = std::from_chars(text, text + length, number).ec == std::errc();
    return _numberFits && add(number);
  }
  bool String(const char* text, rapidjson::SizeType length, bool) {
    // Written again, nobody could read it.
    if (!isUtf8({text, length})) return _isText = false;
    if (!_frozen || length <= sizeof(Value::_bytes)) return add(std::string_view(text, length));
    Value::Block* block = makeBlock(1, length);
    block->size = length;
    std::memcpy(static_cast<void*>(block + 1), text, length);
    Value value;
    value._kind = Value::Kind::Text;
    value._small = Value::kLong;
    value.putBlock(block);
    return add(std::move(value));
  }
  bool Key(const char* text, rapidjson::SizeType length, bool copy) { return String(text, length, copy); }
  bool StartObject() { return ++_depth <= _limits.depth; }
  bool StartArray() { return ++_depth <= _limits.depth; }
  bool EndObject(rapidjson::SizeType members) {
    if (!_limits.doubleNames && hasDoubleNames(members)) return false;
    return close(Value::Kind::Map, members, 2);
  }
  bool EndArray(rapidjson::SizeType elements) { return close(Value::Kind::List, elements, 1); }

  /// Why the builder has stopped the parser, or "".
  std::string refusal() const {
    if (_depth > _limits.depth) return "nested deeper than " + std::to_string(_limits.depth);
    if (!_isText) return "a text has a broken character";
    if (!_numberFits) return "no number is so large, or so small";
    return _doubleName.empty() ? "" : "the name " + _doubleName + " stands twice";
  }
  Value take() { return _first == _end ? Value() : std::move(_end[-1]); }

 private:
  /// False for a broken character, and for half of one, which the parser makes of \udc00 alone.
  static bool isUtf8(std::string_view text) {
    for (std::size_t at = 0; at < text.size();) {
      const std::size_t from = at;
      if (static_cast<unsigned char>(text[at]) < 0x80)
        ++at;
      else if (nextCharacter(text, at) == 0xFFFD && at == from + 1)
        return false;
    }
    return true;
  }

  template <class... Content>
  bool add(Content&&... content) {
    if (_end == _limit) grow();
    new (_end++) Value(std::forward<Content>(content)...);
    return true;
  }

  bool close(Value::Kind kind, std::size_t count, std::size_t valuesEach) {
    --_depth;
    Value::Block* block = makeBlock(sizeof(Value) * valuesEach, count);
    block->size = static_cast<std::uint32_t>(count);
    _end -= count * valuesEach;
    if (count > 0)
      std::memcpy(static_cast<void*>(block + 1), static_cast<void*>(_end), count * valuesEach * sizeof(Value));
    Value container;
    container._kind = kind;
    container.putBlock(block);
    return add(std::move(container));
  }

  /// Checks the last `members` members on the stack, which belong to one map.
  bool hasDoubleNames(std::size_t members) {
    _names.clear();
    for (const Value* name = _end - members * 2; name != _end; name += 2) _names.push_back(name->view());
    std::ranges::sort(_names);
    const auto found = std::adjacent_find(_names.begin(), _names.end());
    if (found == _names.end()) return false;
    _doubleName = '"' + std::string(found->substr(0, 40)) + '"';
    return true;
  }

  /// Makes the stack larger. Its values may be moved by their bytes, because none holds a pointer to itself.
  void grow() {
    const std::size_t size = static_cast<std::size_t>(_end - _first);
    const std::size_t capacity = std::max<std::size_t>(256, size * 2);
    void* memory = std::realloc(static_cast<void*>(_first), capacity * sizeof(Value));
    if (!memory) throw std::bad_alloc();
    _first = static_cast<Value*>(memory);
    _end = _first + size;
    _limit = _first + capacity;
  }

  Value::Block* makeBlock(std::size_t elementSize, std::size_t capacity) {
    if (!_frozen) return Value::Block::make(elementSize, capacity);
    const std::size_t bytes = (sizeof(Value::Block) + elementSize * capacity + 7) & ~std::size_t{7};
    return new (arena(bytes)) Value::Block{Value::Block::kFrozen, 0, static_cast<std::uint32_t>(capacity), 0, nullptr};
  }

  /// Memory of frozen values: large pages that stay reachable for the leak checker and are never given back. The worker
  /// reads files, too, so each thread fills a page of its own.
  static void* arena(std::size_t bytes) {
    constexpr std::size_t kPage = 256 << 10;
    static std::mutex mutex;
    static auto& pages = *new std::vector<char*>;
    thread_local std::size_t left = 0;
    thread_local char* next = nullptr;
    if (bytes > left) {
      const std::size_t size = std::max(bytes, kPage);
      next = static_cast<char*>(std::malloc(size));
      if (!next) throw std::bad_alloc();
      const std::lock_guard lock(mutex);
      pages.push_back(next);
      left = size;
    }
    void* memory = next;
    next += bytes;
    left -= bytes;
    return memory;
  }

  bool _frozen;
  const JsonLimits& _limits;
  std::size_t _depth = 0;
  bool _numberFits = true, _isText = true;
  std::string _doubleName;
  std::vector<std::string_view> _names;
  Value* _first = nullptr;
  Value* _end = nullptr;
  Value* _limit = nullptr;
};

namespace {

std::string placeOf(std::string_view text, std::size_t offset) {
  const std::string_view before = text.substr(0, std::min(offset, text.size()));
  const std::size_t line = 1 + static_cast<std::size_t>(std::ranges::count(before, '\n'));
  const std::size_t lineStart = before.rfind('\n');
  const std::size_t column = before.size() - (lineStart == std::string_view::npos ? 0 : lineStart + 1) + 1;
  return "line " + std::to_string(line) + ", column " + std::to_string(column);
}

JsonResult parse(std::string_view text, const JsonLimits& limits, bool frozen) {
  if (text.size() > limits.bytes) return {{}, "larger than " + std::to_string(limits.bytes) + " bytes"};
  JsonBuilder builder(frozen, limits);
  rapidjson::MemoryStream stream(text.data(), text.size());
  rapidjson::Reader reader;
  // The builder limits how deep the parser recurses.
  const rapidjson::ParseResult result = reader.Parse<rapidjson::kParseNumbersAsStringsFlag>(stream, builder);
  if (!result) {
    std::string reason = builder.refusal();
    if (reason.empty()) reason = rapidjson::GetParseError_En(result.Code());
    return {{}, placeOf(text, result.Offset()) + ": " + reason};
  }
  return {builder.take(), {}};
}

/// Writes a broken character, such as one that was cut in half, as U+FFFD, because nobody could read the text again.
void writeText(std::string_view text, std::string& out) {
  static constexpr char kHex[] = "0123456789abcdef";
  out += '"';
  for (std::size_t at = 0; at < text.size();) {
    const char c = text[at];
    if (static_cast<unsigned char>(c) >= 0x80) {
      const std::size_t from = at;
      out += nextCharacter(text, at) == 0xFFFD ? "\uFFFD" : text.substr(from, at - from);
      continue;
    }
    ++at;
    switch (c) {
      case '"':
        out += "\\\"";
        break;
      case '\\':
        out += "\\\\";
        break;
      case '\n':
        out += "\\n";
        break;
      case '\r':
        out += "\\r";
        break;
      case '\t':
        out += "\\t";
        break;
      default:
        if (c < 0x20) {
          out += "\\u00";
          out += kHex[c >> 4];
          out += kHex[c & 15];
        } else {
          out += c;
        }
    }
  }
  out += '"';
}

void write(const Value& value, int indent, int level, std::string& out) {
  const auto newLine = [&](int depth) {
    if (indent < 0) return;
    out += '\n';
    out.append(static_cast<std::size_t>(indent * depth), ' ');
  };
  switch (value.kind()) {
    case Value::Kind::Null:
      out += "null";
      return;
    case Value::Kind::Bool:
      out += value.boolean() ? "true" : "false";
      return;
    case Value::Kind::Number:
      out += exactNumberText(value.number());
      return;
    case Value::Kind::Text:
      writeText(value.view(), out);
      return;
    case Value::Kind::List: {
      out += '[';
      bool first = true;
      for (const Value& item : value.items()) {
        if (!first) out += ',';
        first = false;
        newLine(level + 1);
        write(item, indent, level + 1, out);
      }
      if (!first) newLine(level);
      out += ']';
      return;
    }
    case Value::Kind::Map: {
      out += '{';
      bool first = true;
      for (const auto& [key, item] : value.members()) {
        if (!first) out += ',';
        first = false;
        newLine(level + 1);
        writeText(key, out);
        out += indent < 0 ? ":" : ": ";
        write(item, indent, level + 1, out);
      }
      if (!first) newLine(level);
      out += '}';
      return;
    }
  }
}

}  // namespace

JsonResult parseJson(std::string_view text, const JsonLimits& limits) { return parse(text, limits, false); }

JsonResult parseFrozenJson(std::string_view text, const JsonLimits& limits) { return parse(text, limits, true); }

std::string writeJson(const Value& value, int indent) {
  std::string out;
  write(value, indent, 0, out);
  return out;
}

}  // namespace qel
