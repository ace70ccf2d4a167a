#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "common/Value.h"

namespace qel {

/// A text with placeholders: "Strikes for ${damage}%". "${id:itemName}" sends the value through a converter first; the
/// converter "" takes those that ask for none. A name without a value leaves nothing.
class TextTemplate {
 public:
  using Lookup = std::function<Value(std::string_view name)>;
  using Converters = std::map<std::string, std::function<std::string(const Value&)>, std::less<>>;

  explicit TextTemplate(std::string text) : _text(std::move(text)) {}
  std::string stringify(const Value& values, const Converters& converters = {}) const;
  /// Asks for every name as it comes, so the caller also learns which names the text holds.
  std::string stringify(const Lookup& lookup, const Converters& converters = {}) const;

 private:
  std::string _text;
};

/// Whether a wording is written for rich texts: "Light the <b>lamp</b>".
bool hasMarks(std::string_view wording);
/// Shows a text from outside (names, chat) inside a rich one as it is. Strings does so with all that fills a wording
/// with marks.
std::string escapeMarkup(std::string_view text);

}  // namespace qel
