#pragma once

#include <string>
#include <vector>

namespace qel {

class World;

/// How this week's activities are laid out on washing lines: each is a cloth that covers the days on which it runs.
struct WashingLine {
  static constexpr int kDays = 7;
  struct Cloth {
    std::string id;
    // The number of the line, from 1 at the top.
    int line = 1;
    // The first day of this week on which the activity runs, from 1, and for how many days.
    int firstDay = 1, days = 1;
  };
  /// Uses as many lines as the activities need.
  static std::vector<Cloth> arrange(World& world);
};

}  // namespace qel
