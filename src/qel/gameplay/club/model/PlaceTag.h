#pragma once

#include <string>
#include <string_view>

namespace qel {

/// A place on a map that a letter names among its words, as 【Row B, Seat 4】. One at a time.
class PlaceTag {
 public:
  static constexpr int kNone = -1;

  /// The words with the place at their end, in place of the one before.
  std::string put(std::string words, std::string_view name, int place);
  /// What the writer has made of them: without its closing bracket the whole tag goes.
  std::string edited(std::string words);
  /// The place, or kNone when the words don't name it as it was put there.
  int placeIn(std::string_view words) const;

 private:
  // "" without a tag.
  std::string _opening;
  int _place = kNone;
};

}  // namespace qel
