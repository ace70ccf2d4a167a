#pragma once

#include <string>

#include "story/nodes/FrontNode.h"

namespace qel {

/// The way out of a tutorial that waits for something that doesn't come.
class GuideSkipButtonNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  GuideSkipButtonNode(RootNode& scene, std::string id, const Config& config);
  /// Once the hand points.
  void showFor(const std::string& waitType);
  void onClickSkip();

  void laidOut() override {
    if (visible()) placeButton();
  }

 private:
  void placeButton();
  std::string _waitType;
};

}  // namespace qel
