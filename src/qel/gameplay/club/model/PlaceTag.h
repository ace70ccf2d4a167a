#pragma once

#include <string>
#include <string_view>

namespace qel {

/// A place on a map that the text of a letter names, such as 【Row B, Seat 4】. A letter can name only one.
class PlaceTag {
 public:
  static constexpr int kNone = -1;

  /// Returns the letter's text with the place's tag at its end. The tag of an earlier place is removed.
  std::string put(std::string words, std::string_view name, int place);
  /// To be called with the letter's text after the player has edited it. If he has deleted the tag's closing bracket,
  /// returns the text without the whole tag.
  std::string edited(std::string words);
  /// The number of the place that the text names, or kNone when the text no longer has the tag as `put` wrote it.
  int placeIn(std::string_view words) const;

 private:
  // The tag without its closing bracket; "" when there is no tag.
  std::string _opening;
  int _place = kNone;
};

}  // namespace qel
