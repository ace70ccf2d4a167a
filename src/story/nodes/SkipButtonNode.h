#pragma once

#include <string>

#include "story/nodes/FrontNode.h"

namespace qel {

/// Skips the rest of a scene. Nothing is asked, and nothing is lost: the story counts as seen.
class SkipButtonNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  SkipButtonNode(RootNode& scene, std::string id, const Config& config);
  void tap() override { onClickSkip(); }
  void onClickSkip();
};

}  // namespace qel
