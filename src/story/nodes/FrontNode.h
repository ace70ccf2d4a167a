#pragma once

#include "story/StageNode.h"

namespace qel {

/// Base of what lies over the stage and fills the screen: boxes, masks, buttons.
class FrontNode : public StageNode {
 public:
  using StageNode::StageNode;
  /// The layout places it; a script only shows and hides it.
  void setVolatileProps(const StageNodeProps& props) override {
    if (props.visible) setVisible(*props.visible);
    if (props.opacity) setOpacity(255 * *props.opacity);
  }
};

}  // namespace qel
