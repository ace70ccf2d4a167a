#pragma once

#include <string>

#include "story/StageNode.h"

namespace qel {

/// A group of other nodes, its `children` in the script. They move, fade and turn with the group, and their positions
/// are shares of its size.
class ContainerNode : public StageNode {
 public:
  using Config = StageNodeProps;
  ContainerNode(RootNode& scene, std::string id, const Config&) : StageNode(scene, std::move(id)) {}
};

}  // namespace qel
