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

/// The link opens an offer where one stands; others lead to a place.
bool isOffer(std::string_view link);

/// What is open now comes first, of the campaign's points the latest; then what comes next.
std::vector<ItemSource> itemSources(World& world, std::string_view itemId);

}  // namespace qel
