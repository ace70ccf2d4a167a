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
    int line = 1;                // from the top
    int firstDay = 1, days = 1;  // of this week
  };
  /// As many lines as it takes.
  static std::vector<Cloth> hang(World& world);
};

}  // namespace qel
