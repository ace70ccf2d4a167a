/*
 * Puts a single bracketed tag into a letter's text and remembers its opening, so that later edits
 * can be checked against it.
 */
#include "qel/gameplay/club/model/PlaceTag.h"

#include <utility>

namespace qel {
namespace {
constexpr std::string_view kOpen = "【", kClose = "】";

// The part must not be empty, or the search would succeed forever; callers check _opening first.
std::string without(std::string words, const std::string& part) {
  for (std::size_t at; (at = words.find(part)) != std::string::npos;) words.erase(at, part.size());
  return words;
}
}  // namespace

std::string PlaceTag::put(std::string words, std::string_view name, int place) {
  // Must come before _opening is overwritten, as it still holds the earlier tag.
  if (!_opening.empty()) words = without(std::move(words), _opening + std::string(kClose));
  _opening = std::string(kOpen) + std::string(name);
  _place = place;
  return words + _opening + std::string(kClose);
}

std::string PlaceTag::edited(std::string words) {
  if (_opening.empty() || words.find(kClose) != std::string::npos) return words;
  words = without(std::move(words), _opening);
  *this = {};
  return words;
}

int PlaceTag::placeIn(std::string_view words) const {
  if (_opening.empty() || words.find(_opening + std::string(kClose)) == std::string_view::npos) return kNone;
  return _place;
}

}  // namespace qel
