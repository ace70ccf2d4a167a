#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

class World;

/// A head, a frame or a scenery in the player's wardrobe.
struct LookChoice {
  std::string id;
  bool unlocked = true;
  // What opens it, in words.
  std::string missing;
};

/// Which heads, frames and sceneries a player may choose. Client and server ask the same rules.
class PlayerLooks {
 public:
  explicit PlayerLooks(World& world) : _world(world) {}

  /// What the player can choose from, then what they may look forward to.
  std::vector<LookChoice> getShowHeadImgList() const;
  /// `platform` as Device::platform() names it: some frames exist on one alone.
  std::vector<LookChoice> getShowHeadFrameList(std::string_view platform) const;
  /// What the foyer may look out on.
  std::vector<LookChoice> getBackgroundList() const;
  /// The chosen one, or the one that everybody begins with.
  std::string getBackground() const;
  /// The puppet that goes with a head.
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
