/*
 * Collects the article rows once, on construction, and puts the pinned ones first.
 */
#include "qel/gameplay/strong/model/GodStrategy.h"

#include <algorithm>
#include <string>

#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

GodStrategy::GodStrategy(World& world) {
  constexpr int kMost = 10000;
  for (int number = 1; number <= kMost; ++number) {
    const auto article = world.config().row<"GodGuide">("GodGuide_" + std::to_string(number));
    // The first missing number ends the list, so a gap hides all later articles.
    if (!article.isMap()) break;
    _articles.push_back(&article.record());
  }
  // Stable, so articles with equal "Top" stay in number order.
  std::ranges::stable_sort(_articles, [](const Value* one, const Value* other) {
    return (*one)["Top"].integer() > (*other)["Top"].integer();
  });
}

}  // namespace qel
