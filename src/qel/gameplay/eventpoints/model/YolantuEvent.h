#pragma once

#include <string_view>

namespace qel {

class World;

/// Eggs that belong to everybody, by their key in the player's data.
struct EggTypes {
  static constexpr std::string_view kKessaro = "1";
};

/// The companion egg: somebody left it in the ring Kessaro, which is just the size. Whoever has the ring can hatch it.
class YolantuEvent {
 public:
  explicit YolantuEvent(World& world) : _world(world) {}
  static constexpr std::string_view kArtifact = "Artifact_3";

  bool isFinished() const;
  bool isCanShow() const;

 private:
  World& _world;
};

}  // namespace qel
