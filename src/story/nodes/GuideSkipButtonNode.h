#pragma once

#include <string>

#include "story/nodes/FrontNode.h"

namespace qel {

/// The way out of a tutorial that waits for something that doesn't come.
class GuideSkipButtonNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  GuideSkipButtonNode(RootNode& scene, std::string id, const Config& config);
  void showFor(const std::string& waitType);
  void onClickSkip();

 private:
  std::string _waitType;
};

}  // namespace qel
