#pragma once

#include <string>

#include "story/nodes/FrontNode.h"

namespace qel {

/// Skips the rest of a scene, or the whole story when the player watches it again. A skipped story counts as seen.
class SkipButtonNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  SkipButtonNode(RootNode& scene, std::string id, const Config& config);
  void tap() override { onClickSkip(); }
  void onClickSkip();
  /// Hides the button for a scene that can't be skipped. In a story that the player watches again the button stays.
  void hide();

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  bool isMemory() const;
};

}  // namespace qel
