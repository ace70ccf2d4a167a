#pragma once

#include <string>

#include "story/nodes/FrontNode.h"

namespace qel {

/// Skips the rest of a scene, or of a whole memory. Nothing is asked, and nothing is lost: the story counts as seen.
class SkipButtonNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  SkipButtonNode(RootNode& scene, std::string id, const Config& config);
  void tap() override { onClickSkip(); }
  void onClickSkip();
  /// For what nobody shall miss. A memory keeps it.
  void hide();

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  bool isMemory() const;
};

}  // namespace qel
