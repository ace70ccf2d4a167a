#include "story/nodes/BeamNode.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Stage.h"
#include "story/RootNode.h"

namespace qel {

BeamNode::BeamNode(RootNode& scene) : _scene(scene) {
  setTouchable(false);
  setOpacity(0);
  setSize({10, RootNode::kSize.height});
  setAnchor({0.5f, 0});
  needUpdates(true);
}

void BeamNode::shineOn(const std::string& id) {
  _id = id;
  stopActions();
  run(fadeTo(0.25f, id.empty() ? 0 : 255));
}

void BeamNode::update(float seconds) {
  const StageNode* lit = _id.empty() ? nullptr : _scene.getChildById(_id);
  if (!lit) return;
  // How fast the light follows: by this share of the remaining way in a second.
  constexpr float kHaste = 12;
  const float way = lit->position().x - position().x;
  setPosition(position().x + (opacity() <= 0 ? way : way * std::min(1.0f, kHaste * seconds)), 0);
}

void BeamNode::draw(Renderer& renderer, const Transform& world, const Look& look) {
  // Half the width of the beam at the top and at the floor, and the width of its soft edge there.
  constexpr float kTop = 44, kFoot = 190, kSoft = 60;
  const Color bright = Color::hex(0xFFD9A0, 74), dim = Color::hex(0xFFC27A, 26), none = Color::hex(0xFFC27A, 0);
  // The light begins above the upper edge, also where the screen is higher than the stage.
  const float height = (size().height + _scene.size().height) / 2, middle = size().width / 2;
  const Vertex corners[8] = {{{middle - kTop - kSoft / 3, height}, {}, none},
                             {{middle - kTop, height}, {}, bright},
                             {{middle + kTop, height}, {}, bright},
                             {{middle + kTop + kSoft / 3, height}, {}, none},
                             {{middle - kFoot - kSoft, 60}, {}, none},
                             {{middle - kFoot, 60}, {}, dim},
                             {{middle + kFoot, 60}, {}, dim},
                             {{middle + kFoot + kSoft, 60}, {}, none}};
  constexpr std::uint16_t kIndexes[18] = {0, 1, 4, 1, 5, 4, 1, 2, 5, 2, 6, 5, 2, 3, 6, 3, 7, 6};
  Look light = look;
  light.blend = Blend::Add;
  renderer.mesh(nullptr, corners, kIndexes, world, light);
}

}  // namespace qel
