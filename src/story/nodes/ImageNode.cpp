/*
 * Shows one picture, centred in the node. A size given in the config stays and decides how high
 * the picture is loaded. Without one, the node takes the size of its first picture, and later
 * pictures are loaded for that height.
 */
#include "story/nodes/ImageNode.h"

#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"

namespace qel {

ImageNode::ImageNode(RootNode& scene, std::string id, const Config& config)
    : StageNode(scene, std::move(id)), _sprite(make<Sprite>()) {
  setTouchable(false);
  // Any other count of numbers leaves the node without a size.
  if (config.size.size() == 2) setSize({config.size[0], config.size[1]});
  changeTexture({config.image});
}

void ImageNode::changeTexture(const Change& args) {
  // Icons are painted in the size in which they show.
  const bool sized = size().height > 0;
  _sprite.setPicture(sized ? Pictures::icon(args.image, size().height) : Pictures::get(args.image));
  if (!sized) setSize(_sprite.size());
  _sprite.setPosition(size().width / 2, size().height / 2);
}

const ActionTable& ImageNode::table() {
  static const ActionTable kActions{{"changeTexture", actions::make(&ImageNode::changeTexture)}};
  return kActions;
}

}  // namespace qel
