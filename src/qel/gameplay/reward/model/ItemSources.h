#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace qel {

class World;

/// A place where an item can be had.
struct ItemSource {
  std::string name;
  // "view://..."
  std::string link;
  // What stands in the way, or ""
  std::string locked;
};

/// What players call the place a link leads to: "Shop: Arena".
std::string placeName(World& world, std::string_view link);

/// What is open now comes first, of the campaign's points the latest; then what comes next.
std::vector<ItemSource> itemSources(World& world, std::string_view itemId);

}  // namespace qel
