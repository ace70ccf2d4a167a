/*
 * Builds a black fill of 4000 by 4000 that starts at the node's corner; the node takes no touches.
 */
#include "story/nodes/CurtainNode.h"

#include "story/nodes/FillNode.h"

namespace qel {

CurtainNode::CurtainNode(RootNode& scene, std::string id, const Config&) : FrontNode(scene, std::move(id)) {
  setTouchable(false);
  auto fill = std::make_unique<FillNode>(Color::hex(0x000000));
  // Larger than any screen.
  fill->setAnchor({0, 0}).setSize({4000, 4000});
  add(std::move(fill));
}

}  // namespace qel
