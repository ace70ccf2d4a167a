#pragma once

#include <string>
#include <vector>

namespace qel {

class Artifact;
class World;

/// One of the things that a Prop asks before it can be unpacked or gets its next coat. Each may be reached in one way
/// or another.
struct ArtifactCondition {
  bool met = false;
  std::string text;
  // The Prop that has to grow first, if one has.
  std::string artifactId;
};

std::vector<ArtifactCondition> artifactConditions(World& world, const Artifact& artifact);
bool isReached(const std::vector<ArtifactCondition>& conditions);

}  // namespace qel
