#pragma once

#include <string>

#include "story/nodes/FrontNode.h"

namespace qel {

/// The black curtain over everything, closed at first: "fadeOut" opens the scene, "fadeIn" closes it.
class CurtainNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  CurtainNode(RootNode& scene, std::string id, const Config& config);
};

}  // namespace qel
