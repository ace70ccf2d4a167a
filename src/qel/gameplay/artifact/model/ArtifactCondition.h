#pragma once

#include <string>
#include <vector>

namespace qel {

class Artifact;
class World;

/// One of the conditions for unlocking an artifact, or for its next stage. It may allow several ways; one is enough.
struct ArtifactCondition {
  bool met = false;
  std::string text;
  // The artifact that has to grow first, if there is one.
  std::string artifactId;
};

std::vector<ArtifactCondition> artifactConditions(World& world, const Artifact& artifact);
bool isReached(const std::vector<ArtifactCondition>& conditions);

}  // namespace qel
