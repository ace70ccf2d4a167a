#pragma once

#include <string>
#include <string_view>

namespace qel {

/// The one place on a map that the text of a letter can name, as 【Row B, Seat 4】.
class PlaceTag {
 public:
  static constexpr int kNone = -1;

  /// Returns the text with the place at its end. A place named before is removed.
  std::string put(std::string words, std::string_view name, int place);
  /// To be called with the text that the player has edited: if he has deleted the closing bracket, the whole tag goes.
  std::string edited(std::string words);
  /// The place, or kNone when the text no longer has the tag as `put` wrote it.
  int placeIn(std::string_view words) const;

 private:
  // The tag without its closing bracket; "" when there is no tag.
  std::string _opening;
  int _place = kNone;
};

}  // namespace qel
