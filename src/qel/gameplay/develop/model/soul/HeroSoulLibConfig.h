#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "legs/World.h"

namespace qel {

/// Questions about all souls there are, owned or not.
class HeroSoulLibConfig {
 public:
  explicit HeroSoulLibConfig(World& world) : _world(world) {}

  /// The slot that has this soul by birth, or "".
  std::string getSoltBySoul(std::string_view soulId) const;
  /// The animal whose shadow it throws, as "Wolf": drawings are "soulWolf", scenery is "shadeWolf".
  std::string getAnimal(std::string_view soulId) const;
  /// It lies in the bag, not on one hero for good.
  bool isSoulInBag(std::string_view soulId) const;
  std::vector<std::string> getSoulListInBag() const { return listed(true, true); }
  /// Made in the soul temple.
  std::vector<std::string> getSoulListInTemple() const { return listed(false, true); }
  std::vector<std::string> getSoulListInCompareBag() const { return listed(true, false); }

 private:
  std::vector<std::string> listed(bool ordinary, bool temple) const;
  World& _world;
};

}  // namespace qel
