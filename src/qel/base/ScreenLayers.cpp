#include "qel/base/ScreenLayers.h"

#include "engine/Layout.h"
#include "engine/LayoutRules.h"
#include "engine/Node.h"

namespace qel {

Node& addFilling(Node& parent, std::unique_ptr<Node> layout, int z) {
  auto rules = std::make_shared<LayoutRules>(layout->layoutRules() ? *layout->layoutRules() : LayoutRules());
  rules->fill = true;
  layout->setLayoutRules(std::move(rules));
  Node& added = parent.add(std::move(layout), z);
  added.setAnchor({0, 0}).setPosition(0, 0).setSize(parent.size());
  adjustLayout(added);
  // From now on the parent's layout decides the size.
  added.setSizedByCode(false);
  return added;
}

Node& addCover(Client& client, ScreenLayer layer) {
  /// Takes every touch and key, and shows nothing.
  struct Cover : Node {
    bool onTouch(const Touch&) override { return true; }
    bool stopsKeys() const override { return true; }
  };
  auto cover = std::make_unique<Cover>();
  // So that layouts on the cover can be placed by its edges.
  cover->setLayoutRules(std::make_shared<LayoutRules>());
  return addFilling(screenLayer(client, layer), std::move(cover));
}

}  // namespace qel
