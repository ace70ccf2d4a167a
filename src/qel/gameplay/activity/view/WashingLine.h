#pragma once

#include <string>
#include <vector>

namespace qel {

class World;

/// A week of activities. A cloth is as long as its activity lasts; lit paper means that something waits.
struct WashingLine {
  static constexpr int kDays = 7;
  struct Cloth {
    std::string id;
    // From the top
    int line = 1;
    // Of this week
    int firstDay = 1, days = 1;
  };
  /// As many lines as it takes.
  static std::vector<Cloth> hang(World& world);
};

}  // namespace qel
