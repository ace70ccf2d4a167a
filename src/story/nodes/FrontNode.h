#pragma once

#include "engine/Stage.h"
#include "story/RootNode.h"

namespace qel {

/// Base of what lies over the stage and fills the screen: boxes, masks, buttons.
class FrontNode : public StageNode {
 public:
  using StageNode::StageNode;
  /// The layout places it; a script shows and hides it, and says what it lies over.
  void setVolatileProps(const StageNodeProps& props) override {
    if (props.visible) setVisible(*props.visible);
    if (props.opacity) setOpacity(255 * *props.opacity);
    if (props.zorder) getScene().setOrder(*this, *props.zorder);
  }
  /// The space bar is a tap beside all buttons. Enter does nothing there: whoever presses it on and on would also press
  /// what comes after the last line.
  bool onKey(Key key) override {
    if ((key != Key::Enter && key != Key::Space) || !hits({})) return false;
    if (!onTouch({.phase = Touch::Phase::Began})) return false;
    onTouch({.phase = key == Key::Space ? Touch::Phase::Ended : Touch::Phase::Canceled});
    return true;
  }
};

}  // namespace qel
