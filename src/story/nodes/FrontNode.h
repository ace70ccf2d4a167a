#pragma once

#include "engine/Stage.h"
#include "story/RootNode.h"

namespace qel {

/// Base of the nodes that lie over the stage and fill the screen: boxes, masks, buttons.
class FrontNode : public StageNode {
 public:
  using StageNode::StageNode;
  /// Scripts can only show and hide the node and set its opacity and order. Its place comes from the layout.
  void setVolatileProps(const StageNodeProps& props) override {
    if (props.visible) setVisible(*props.visible);
    if (props.opacity) setOpacity(255 * *props.opacity);
    if (props.zorder) getScene().setOrder(*this, *props.zorder);
  }
  /// Enter and the space bar work like a tap beside all buttons.
  bool onKey(Key key) override {
    if ((key != Key::Enter && key != Key::Space) || !hits({})) return false;
    if (!onTouch({.phase = Touch::Phase::Began})) return false;
    onTouch({.phase = Touch::Phase::Ended});
    return true;
  }
};

}  // namespace qel
