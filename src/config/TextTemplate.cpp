/*
 * Fills in placeholders in one pass from left to right. It doesn't look into the values it puts
 * in, so a value that contains "${" stays as it is. Two helpers recognise and escape the marks of
 * rich texts.
 */
#include "config/TextTemplate.h"

namespace qel {

std::string TextTemplate::stringify(const Value& values, const Converters& converters) const {
  return stringify([&](std::string_view name) { return values[name]; }, converters);
}

std::string TextTemplate::stringify(const Lookup& lookup, const Converters& converters) const {
  std::string out;
  std::size_t at = 0;
  while (true) {
    const std::size_t open = _text.find("${", at);
    const std::size_t close = open == std::string::npos ? open : _text.find('}', open);
    // A "${" that is never closed is plain text and is copied with the rest.
    if (close == std::string::npos) return out.append(_text, at);
    out.append(_text, at, open - at);
    const std::string_view inside = std::string_view(_text).substr(open + 2, close - open - 2);
    const std::size_t colon = inside.find(':');
    const Value value = lookup(inside.substr(0, colon));
    // In "id:itemName" the name is "id" and the converter "itemName". A converter that isn't in
    // the map falls back to value.text().
    const auto converter =
        converters.find(colon == std::string_view::npos ? std::string_view() : inside.substr(colon + 1));
    out += converter != converters.end() ? converter->second(value) : value.text();
    at = close + 1;
  }
}

// Every mark ends with "</...>" or "/>".
bool hasMarks(std::string_view wording) {
  return wording.find("</") != std::string_view::npos || wording.find("/>") != std::string_view::npos;
}

// Each character is looked at once, so the '&' of a new "&lt;" isn't escaped again.
std::string escapeMarkup(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    if (c == '<')
      escaped += "&lt;";
    else if (c == '>')
      escaped += "&gt;";
    else if (c == '&')
      escaped += "&amp;";
    else if (c == '"')
      escaped += "&quot;";
    else if (c == '\'')
      escaped += "&apos;";
    else
      escaped += c;
  }
  return escaped;
}

}  // namespace qel
