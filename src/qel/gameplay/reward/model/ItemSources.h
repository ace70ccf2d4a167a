#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace qel {

class World;

/// A place where an item can be had.
struct ItemSource {
  std::string name;
  // The link that leads there, "view://..."
  std::string link;
  // Why the player can't go there yet, or "".
  std::string locked;
};

/// What players call the place a link leads to: "Shop: Arena".
std::string placeName(World& world, std::string_view link);

/// The places where an item can be had: first those that are open now, then those that open next. Of the campaign's
/// points the latest open ones come first.
std::vector<ItemSource> itemSources(World& world, std::string_view itemId);

}  // namespace qel
