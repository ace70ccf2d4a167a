#pragma once

#include <string>

#include "story/StageNode.h"

namespace qel {

/// Groups others, its `children`: they move, fade and turn with it, and their positions are shares of its size.
class ContainerNode : public StageNode {
 public:
  using Config = StageNodeProps;
  ContainerNode(RootNode& scene, std::string id, const Config&) : StageNode(scene, std::move(id)) {}
};

}  // namespace qel
