#pragma once

#include <algorithm>
#include <charconv>
#include <cmath>
#include <memory>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "engine/LayoutRules.h"
#include "engine/Skin.h"
#include "engine/widgets/Panel.h"

namespace qel {

/// The words of a text such as "lit alert hung".
class LayoutWords {
 public:
  explicit LayoutWords(std::string_view text) : _text(text) {}
  bool has(std::string_view word) const {
    for (std::size_t from = 0; from < _text.size();) {
      const std::size_t to = std::min(_text.find(' ', from), _text.size());
      if (_text.substr(from, to - from) == word) return true;
      from = to + 1;
    }
    return false;
  }
  /// The first number in the text; 0 without any.
  int number() const {
    const std::size_t at = _text.find_first_of("0123456789");
    int number = 0;
    if (at != std::string_view::npos) std::from_chars(_text.data() + at, _text.data() + _text.size(), number);
    return number;
  }

 private:
  std::string_view _text;
};

/// One kind of node that layout files can name.
struct EngineLayoutKind {
  std::string_view name;
  // The members, separated by blanks, that this kind has in a file besides those common to all kinds.
  std::string_view members;
  /// Makes the node. May complete the rules: a card has a padding unless its file names one.
  std::unique_ptr<Node> (*make)(const Value& description, Surface surface, LayoutRules& rules);
  /// The node that takes the children in the file. Null when the node itself takes them.
  Node& (*inside)(Node& node, LayoutRules& rules) = nullptr;
  // The size of the node comes from what it shows, not from a layout.
  bool keepsSize = false;
};

/// Null for a name that is none of the engine's.
const EngineLayoutKind* findEngineLayoutKind(std::string_view name);

/// The text that a layout shows for a key.
std::string layoutText(const Value& text);

/// A number of a layout file, limited to what a screen could show, so that a mistake such as a bar of a million steps
/// doesn't stop the game.
inline float layoutNumber(const Value& value, float fallback = 0) {
  constexpr double kMost = 20000;
  const double number = value.number(static_cast<double>(fallback));
  return std::isfinite(number) ? static_cast<float>(std::clamp(number, -kMost, kMost)) : fallback;
}
inline int layoutInteger(const Value& value, int fallback = 0) {
  return static_cast<int>(layoutNumber(value, static_cast<float>(fallback)));
}

}  // namespace qel
