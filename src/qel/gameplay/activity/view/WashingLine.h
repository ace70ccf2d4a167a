#pragma once

#include <string>
#include <vector>

namespace qel {

class World;

/// Decides where this week's activities hang on the washing lines of kActivityMainView. Each activity is a cloth that
/// covers the days on which it runs.
struct WashingLine {
  static constexpr int kDays = 7;
  struct Cloth {
    std::string id;
    // The number of the line, from 1 at the top.
    int line = 1;
    // The first day of this week on which the activity runs, from 1, and for how many days.
    int firstDay = 1, days = 1;
  };
  /// The clothes of all activities of this week, on as many lines as they need.
  static std::vector<Cloth> arrange(World& world);
};

}  // namespace qel
