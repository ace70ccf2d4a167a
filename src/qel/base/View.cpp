#include "qel/base/View.h"

#include <algorithm>

#include "common/Number.h"

namespace qel {

namespace {

bool isNameCharacter(char c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-' ||
         c == '.' || c == '/';
}

/// Only plain decimals are numbers: "-1" and "1e5" stay texts, as ids may look like them.
Value readLinkValue(std::string_view text) {
  // all_of holds for an empty text, so the check for empty is what keeps ".5" and "5." texts.
  const auto digits = [](std::string_view part) {
    return !part.empty() && std::ranges::all_of(part, [](char c) { return c >= '0' && c <= '9'; });
  };
  const std::size_t dot = text.find('.');
  const bool number =
      dot == std::string_view::npos ? digits(text) : digits(text.substr(0, dot)) && digits(text.substr(dot + 1));
  // A number too long to be one, of 400 digits, stays a text.
  const std::optional<double> value = number ? parseNumber(text) : std::nullopt;
  return value ? Value(*value) : Value(text);
}

}  // namespace

std::optional<Route> Route::fromLink(std::string_view link) {
  constexpr std::string_view kPrefix = "view://";
  constexpr std::string_view kBlanks = " \t\r\n\f\v";
  const std::size_t start = link.find_first_not_of(kBlanks);
  if (start == std::string_view::npos) return {};
  link = link.substr(start, link.find_last_not_of(kBlanks) - start + 1);
  if (!link.starts_with(kPrefix)) return {};
  link.remove_prefix(kPrefix.size());

  const std::size_t nameEnd = static_cast<std::size_t>(std::ranges::find_if_not(link, isNameCharacter) - link.begin());
  if (nameEnd == 0) return {};
  Route route;
  route.view = link.substr(0, nameEnd);
  link.remove_prefix(nameEnd);

  Value parameters = Value::map();
  // In "&viewType=push&tabType=3" equals is 9 and end is 14, which gives the key "viewType" and
  // the text "push"; the next turn starts at the second "&".
  while (!link.empty() && (link.front() == '?' || link.front() == '&')) {
    const std::size_t equals = link.find('=');
    // A parameter without a key or a value ends the reading; those before it are kept.
    if (equals == std::string_view::npos || equals < 2) break;
    const std::size_t end = std::min(link.find('&', equals + 1), link.size());
    if (end == equals + 1) break;
    parameters.set(link.substr(1, equals - 1), readLinkValue(link.substr(equals + 1, end - equals - 1)));
    link.remove_prefix(end);
  }
  // Both are read before the map is moved away, and stay in the payload too.
  route.viewType = parameters["viewType"].text();
  route.scene = parameters["scene"].text();
  route.payload = Payload::ofLink(std::move(parameters));
  return route;
}

}  // namespace qel
