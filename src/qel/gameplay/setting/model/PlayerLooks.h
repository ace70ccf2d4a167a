#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

class World;

/// A head, a frame or a background in the settings.
struct LookChoice {
  std::string id;
  bool unlocked = true;
  // What the player has to do for a locked choice, in words.
  std::string missing;
};

/// Which heads, frames and backgrounds a player may choose. Client and server use the same rules.
class PlayerLooks {
 public:
  explicit PlayerLooks(World& world) : _world(world) {}

  /// The heads that the player can choose, then locked ones.
  std::vector<LookChoice> getShowHeadImgList() const;
  /// `platform` as Device::platform() names it, because some frames exist on one platform only.
  std::vector<LookChoice> getShowHeadFrameList(std::string_view platform) const;
  /// All backgrounds for the home screen.
  std::vector<LookChoice> getBackgroundList() const;
  /// The chosen background, or the default one.
  std::string getBackground() const;
  /// The hero whose portrait the head is.
  std::string getHeroOfHead(std::string_view headId) const;
  bool mayWearHead(std::string_view id) const;
  bool mayWearFrame(std::string_view id) const;
  bool mayUseBackground(std::string_view id) const;

 private:
  const Value& ownedBackgrounds() const;
  LookChoice choice(std::string_view id, const Value& row, const Value& owned) const;
  World& _world;
};

}  // namespace qel
