#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

class World;

/// Whether the player meets a condition of the data: {"LEVEL": 11}, {"STAGE": "M01P08"}, {"QUALITY": 30},
/// {"HEROID": "H002"}, {"VIP": 3}, {"STAR": 5}, {"PAY": 100}, {"REGISTER": 7} for days since the player began. All
/// parts of a condition have to hold. A number may be a range: {"LEVEL": [20, 199]}.
class SystemKeeper {
 public:
  explicit SystemKeeper(World& world) : _world(world) {}

  struct Reached {
    bool reached = true;
    std::string tip;    // what is still missing, in words
    std::string brief;  // the same on a small tag: "Level 13", "Win 1-8"
    explicit operator bool() const { return reached; }
  };
  Reached isConditionReached(const Value& condition) const;

  struct Unlock {
    bool unlocked = true;
    std::string tip;      // why not, as a sentence
    int level = 0;        // the player level that opens it; 0 when something else does
    std::string missing;  // the condition alone
    std::string brief;    // the same on a small tag
    explicit operator bool() const { return unlocked; }
  };
  /// Whether a function is open, by its row of "UnlockSystem"; one without a row is open to all. `nameKey`: the
  /// text key of what the player has tapped, when its name isn't the function's.
  Unlock isUnlock(std::string_view functionKey, std::string_view nameKey = {}) const;
  /// Whether screens show the function's entry, open or not.
  bool canShow(std::string_view functionKey) const;
  int getUnlockLevel(std::string_view functionKey) const;
  std::vector<std::string> getUnlockSystemsByLevel(int level) const;

 private:
  World& _world;
};

}  // namespace qel
