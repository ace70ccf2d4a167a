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

  /// The slot with this soul as its fixed one, or "".
  std::string getSoltBySoul(std::string_view soulId) const;
  /// The animal that pictures of the soul show, such as "Wolf": its icon is "soulWolf", its large shadow "shadeWolf".
  std::string getAnimal(std::string_view soulId) const;
  /// Whether the soul can lie in the bag. False for a hero's fixed soul.
  bool isSoulInBag(std::string_view soulId) const;
  /// All souls that heroes can share, without the heroes' fixed souls.
  std::vector<std::string> getSoulListInBag() const { return soulsOfKind(true, true); }
  /// The souls that are made in the soul temple.
  std::vector<std::string> getSoulListInTemple() const { return soulsOfKind(false, true); }
  /// The souls that are made from their pieces.
  std::vector<std::string> getSoulListInCompareBag() const { return soulsOfKind(true, false); }

 private:
  /// The ids of ordinary souls, of souls that are made in the soul temple, or of both.
  std::vector<std::string> soulsOfKind(bool ordinary, bool temple) const;
  World& _world;
};

}  // namespace qel
