/*
 * Builds two kinds of small node for the map: square element pictures, and tags loaded from a
 * layout.
 */
#include "qel/gameplay/common/grid/GridThings.h"

#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"

namespace qel {

std::unique_ptr<Node> elementPicture(const std::string& picture) {
  constexpr float kHigh = 58;
  auto sprite = std::make_unique<Sprite>(Pictures::icon(picture, kHigh));
  sprite->setSize({kHigh, kHigh});
  return sprite;
}

Node& addGridTag(Node& on, float height) {
  constexpr int kInFront = 4;
  Node& tag = on.add(loadLayout("asset/ui/GridTag.csb"), kInFront);
  tag.setAnchor({0.5f, 0.5f}).setPosition(0, height);
  // Touches are meant for what lies under the tag, so it takes none.
  tag.setTouchable(false);
  return tag;
}

}  // namespace qel
