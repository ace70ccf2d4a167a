#pragma once

#include <algorithm>
#include <iterator>
#include <string_view>

namespace qel {

/// Where a hero's portrait sits in the animated frame of the new-hero card: the frame goes to `x`, `y` of its parent,
/// the portrait to the frame's "hero" node, moved by the offset.
struct HeroCardFramePlace {
  std::string_view heroId;
  float scale;
  float x, y;
  float offsetX, offsetY;
};

struct HeroCardFrameConfig {
  /// Null for a hero without a frame of its own.
  static const HeroCardFramePlace* getPosByKind(std::string_view heroId) {
    static constexpr HeroCardFramePlace kPlaces[] = {
        {"H001", 1.2f, 0, 210, 0, -340},     {"H003", 1.1f, 0, 210, 600, -720}, {"H009", 1.2f, 0, 210, 330, -690},
        {"H010", 1.2f, -20, 220, 240, -700}, {"H015", 1.0f, 0, 210, 370, -540}, {"H017", 1.2f, 0, 210, 360, -700},
        {"H039", 1.0f, 0, 210, 330, -560},   {"H050", 0.8f, 0, 210, -15, -250}, {"H051", 0.85f, 0, 210, 10, -260},
        {"H024", 1.0f, 0, 210, 0, 0},        {"H028", 1.0f, 0, 210, 0, 0},      {"H224", 1.0f, 0, 210, 0, 0},
    };
    const auto found = std::find_if(std::begin(kPlaces), std::end(kPlaces),
                                    [heroId](const HeroCardFramePlace& place) { return place.heroId == heroId; });
    return found == std::end(kPlaces) ? nullptr : found;
  }
};

}  // namespace qel
