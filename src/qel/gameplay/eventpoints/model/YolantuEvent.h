#pragma once

#include <string_view>

namespace qel {

class World;

/// The keys of eggs in "globalEggs.eggStatus" of the player's data.
struct EggTypes {
  static constexpr std::string_view kKessaro = "1";
};

/// The companion egg, which lies in the artifact Kessaro, a ring. A player who has the artifact can hatch the egg.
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
