#include "story/nodes/FillNode.h"

#include "engine/Skin.h"
#include "qel/gameplay/common/GameStyle.h"
#include "story/RootNode.h"

namespace qel {

void FillNode::draw(Renderer& renderer, const Transform& world, const Look& look) {
  const auto [width, height] = size();
  const Vertex corners[4] = {{{0, 0}, {}, {}}, {{width, 0}, {}, {}}, {{width, height}, {}, {}}, {{0, height}, {}, {}}};
  constexpr std::uint16_t kTwoTriangles[6] = {0, 1, 2, 0, 2, 3};
  renderer.mesh(nullptr, corners, 4, kTwoTriangles, 6, world, look);
}

CurtainNode::CurtainNode(RootNode& scene, std::string id, const Config&) : FrontNode(scene, std::move(id)) {
  setTouchable(false);
  auto fill = std::make_unique<FillNode>(Color::hex(0x000000));
  fill->setAnchor({0, 0}).setSize({4000, 4000});  // beyond every screen
  add(std::move(fill));
}

ColorBackGroundNode::ColorBackGroundNode(RootNode& scene, std::string id, const Config&)
    : StageNode(scene, std::move(id)), _fill(add(std::make_unique<FillNode>(Color::hex(0x000000)))) {
  setVisible(false);
  setTouchable(false);
  _fill.setSize({4000, 4000});
}

void ColorBackGroundNode::setVolatileProps(const StageNodeProps& props) {
  StageNodeProps kept = props;
  kept.position = {0.5f, 0.5f};
  kept.size.clear(), kept.anchorPoint.clear();
  StageNode::setVolatileProps(kept);
}

void ColorBackGroundNode::show(const Show& args) {
  if (!args.bgColor.empty()) _fill.setColor(GameStyle::stringToColor(args.bgColor));
  setVisible(true);
}

const ActionTable& ColorBackGroundNode::table() {
  static const ActionTable kActions{{"show", actions::make(&ColorBackGroundNode::show)}};
  return kActions;
}

}  // namespace qel
