/*
 * Turns the command text of a clip's frame into named commands with parameters and hands them to a
 * callback. The text is read once from front to back by functions that call each other: commands()
 * takes the outer braces, pairs() and items() fill maps and lists, and value() picks the form of a
 * value by its first sign. They share the unread rest, the depth and the result with its messages.
 * An error stops the reading and empties the list, so the callback gets either the whole list or
 * nothing.
 */
#include "engine/ClipCommands.h"

#include <cstdlib>
#include <optional>

#include "common/Log.h"
#include "engine/Clip.h"

namespace qel {
namespace {

// The most lists and maps inside each other.
constexpr int kDeepest = 50;

bool isDigit(char c) { return c >= '0' && c <= '9'; }
bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

/// Goes through the text once. Each function takes what it is named after, or leaves the place where it was.
class CommandReader {
 public:
  explicit CommandReader(std::string_view text) : _rest(text) {}

  ClipCommands commands() {
    while (take('{')) {
      const std::string_view name = takeName();
      if (name.empty()) fail("\"COMMAND\" expected.");
      Value params = Value::map();
      // The name check above doesn't return, so good() is asked before going on. A command without
      // a colon keeps the empty map.
      if (_result.good() && take(':')) params = pairs();
      if (!_result.good()) break;
      _result.list.push_back({std::string(name), std::move(params)});
      if (!take('}')) break;
    }
    if (!_result.good()) _result.list.clear();
    return std::move(_result);
  }

 private:
  void fail(std::string message) { _result.errors.push_back(std::move(message)); }

  /// Skips blanks and returns the sign behind them; '\0' at the end of the text.
  char next() {
    const std::size_t start = _rest.find_first_not_of(" \t\r\n\v\f");
    _rest.remove_prefix(start == std::string_view::npos ? _rest.size() : start);
    return _rest.empty() ? '\0' : _rest.front();
  }

  bool take(char sign) {
    if (next() != sign) return false;
    _rest.remove_prefix(1);
    return true;
  }

  // The view looks into the caller's text, so it outlives the move of _rest but not the text
  // itself.
  std::string_view cut(std::size_t length) {
    const std::string_view taken = _rest.substr(0, length);
    _rest.remove_prefix(length);
    return taken;
  }

  std::string_view takeName() {
    if (!isLetter(next())) return {};
    std::size_t length = 1;
    while (length < _rest.size() && (isLetter(_rest[length]) || isDigit(_rest[length]) || _rest[length] == '_'))
      ++length;
    return cut(length);
  }

  // Stops at the first sign that can't begin a key, and leaves it there for the caller to check as
  // the closing sign.
  Value pairs() {
    Value table = Value::map();
    while (_result.good()) {
      while (take(',')) continue;
      const std::string_view key = takeName();
      if (key.empty()) break;
      if (!take('=')) {
        fail("\"=\" expected.");
        break;
      }
      // A repeated key takes part in the result with its last state: `a=1 a=2` leaves 2, and `a=1
      // a=` leaves no `a` at all.
      if (table.contains(key)) _result.warnings.push_back("key `" + std::string(key) + "` already exists. Overridden.");
      if (std::optional<Value> found = value())
        table.set(key, std::move(*found));
      else
        table.erase(key);
    }
    return table;
  }

  Value items() {
    Value list = Value::list();
    while (_result.good()) {
      while (take(',')) continue;
      std::optional<Value> found = value();
      if (!found) break;
      list.push(std::move(*found));
    }
    return list;
  }

  std::optional<Value> value() {
    const char sign = next();
    if (sign == '{' || sign == '[') return container(sign);
    if (sign == '"' || sign == '\'') return quoted(sign);
    return number();
  }

  Value container(char opening) {
    take(opening);
    // The depth isn't counted back here, since the error ends the reading anyway.
    if (++_depth > kDeepest) {
      fail("Too many levels.");
      return {};
    }
    Value inside = opening == '{' ? pairs() : items();
    --_depth;
    const char closing = opening == '{' ? '}' : ']';
    if (!take(closing)) fail(std::string("\"") + closing + "\" expected.");
    return inside;
  }

  std::optional<Value> quoted(char quote) {
    const std::size_t end = _rest.find(quote, 1);
    if (end == std::string_view::npos) return {};
    // For `"ab"` the end is 3: four signs are cut off, and the two between the quotes remain.
    return Value(cut(end + 1).substr(1, end - 1));
  }

  // Needs the blanks skipped already, which next() does in value(). Takes "-.5" whole; of "3." it
  // takes the 3 and leaves the point. A lone sign or point is no number, and nothing is taken.
  std::optional<Value> number() {
    std::size_t length = !_rest.empty() && (_rest.front() == '-' || _rest.front() == '+') ? 1 : 0;
    const std::size_t first = length;
    const auto digits = [&] {
      const std::size_t from = length;
      while (length < _rest.size() && isDigit(_rest[length])) ++length;
      return length > from;
    };
    digits();
    const std::size_t whole = length;
    if (length < _rest.size() && _rest[length] == '.') {
      ++length;
      if (!digits()) length = whole;
    }
    if (length == first) return {};
    // strtod needs a text that ends with a zero byte, which a view doesn't promise, hence the
    // copy.
    return std::strtod(std::string(cut(length)).c_str(), nullptr);
  }

  std::string_view _rest;
  ClipCommands _result;
  int _depth = 0;
};

void addLines(std::string& report, const char* title, const std::vector<std::string>& messages) {
  if (messages.empty()) return;
  report += std::string("\n") + title;
  for (std::size_t i = 0; i < messages.size(); ++i) report += "\n  " + std::to_string(i + 1) + ": " + messages[i];
}

}  // namespace

std::string ClipCommands::report() const {
  std::string text = std::to_string(warnings.size()) + " warnings, " + std::to_string(errors.size()) + " errors";
  addLines(text, "WARNINGS: ", warnings);
  addLines(text, "ERRORS: ", errors);
  return text;
}

ClipCommands readClipCommands(std::string_view text) { return CommandReader(text).commands(); }

bool runClipCommands(Clip& clip, std::string_view text,
                     const std::function<void(Clip&, const ClipCommand&)>& processor) {
  const ClipCommands commands = readClipCommands(text);
  if (!commands.errors.empty() || !commands.warnings.empty())
    Log("engine").warn("Commands of {} (frame {}): {}\nsource:\n{}", clip.movie(), clip.currentFrame(),
                       commands.report(), text);
  // Warnings alone don't keep the commands from running. The clip is passed anew for each command,
  // so it must live until the last one is done.
  for (const ClipCommand& command : commands.list) processor(clip, command);
  return commands.good();
}

}  // namespace qel
