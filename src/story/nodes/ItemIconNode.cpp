/*
 * Puts the icon of the configured item on the stage, with the icon's tips turned off.
 */
#include "story/nodes/ItemIconNode.h"

#include "qel/base/Client.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

ItemIconNode::ItemIconNode(RootNode& scene, std::string id, const Config& config) : StageNode(scene, std::move(id)) {
  add(client().get<IconFactory>().createIcon(config.itemId, 0, {.tips = false}));
}

}  // namespace qel
