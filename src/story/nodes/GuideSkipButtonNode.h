#pragma once

#include <string>

#include "story/nodes/FrontNode.h"

namespace qel {

/// The button that leaves a tutorial, in case the tutorial waits for something that doesn't happen.
class GuideSkipButtonNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  GuideSkipButtonNode(RootNode& scene, std::string id, const Config& config);
  /// Call this when hand and bubble are in place, because the button keeps clear of them. `waitType` is the signal or
  /// target that the tutorial waits for.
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
