/*
 * Covers the stage with one colour through a single child fill. The node starts hidden and takes
 * no touches; the "show" action recolours and resizes the fill and then makes the node visible.
 */
#include "story/nodes/ColorBackGroundNode.h"

#include "qel/gameplay/common/GameStyle.h"

namespace qel {

ColorBackGroundNode::ColorBackGroundNode(RootNode& scene, std::string id, const Config&)
    : StageNode(scene, std::move(id)), _fill(make<FillNode>(Color::hex(0x000000))) {
  setVisible(false);
  setTouchable(false);
  _fill.setSize({4000, 4000});
}

void ColorBackGroundNode::setVolatileProps(const StageNodeProps& props) {
  StageNodeProps kept = props;
  kept.position = {0.5f, 0.5f};
  kept.size.clear();
  kept.anchorPoint.clear();
  StageNode::setVolatileProps(kept);
}

void ColorBackGroundNode::show(const Show& args) {
  // An empty `bgColor` keeps the colour from before, which is black until a script sets one.
  if (!args.bgColor.empty()) _fill.setColor(GameStyle::stringToColor(args.bgColor));
  if (args.size.size() == 2) _fill.setSize({args.size[0], args.size[1]});
  setVisible(true);
}

const ActionTable& ColorBackGroundNode::table() {
  static const ActionTable kActions{{"show", actions::make(&ColorBackGroundNode::show)}};
  return kActions;
}

}  // namespace qel
