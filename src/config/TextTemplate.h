#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "common/Value.h"

namespace qel {

/// A text with placeholders, such as "Strikes for ${damage}%". "${id:itemName}" passes the value through the converter
/// "itemName" first; placeholders without a converter use the one named "", if there is one. A name without a value
/// becomes an empty text.
class TextTemplate {
 public:
  using Lookup = std::function<Value(std::string_view name)>;
  using Converters = std::map<std::string, std::function<std::string(const Value&)>, std::less<>>;

  explicit TextTemplate(std::string text) : _text(std::move(text)) {}
  std::string stringify(const Value& values, const Converters& converters = {}) const;
  /// Calls `lookup` for every name in order, so the caller can also use it to find out which names the text has.
  std::string stringify(const Lookup& lookup, const Converters& converters = {}) const;

 private:
  std::string _text;
};

/// Whether a wording is written for rich texts: "Light the <b>lamp</b>".
bool hasMarks(std::string_view wording);
/// Escapes a name or a message so that a rich text shows it as it is. Strings::get does this with all values in a text
/// with marks.
std::string escapeMarkup(std::string_view text);

}  // namespace qel
