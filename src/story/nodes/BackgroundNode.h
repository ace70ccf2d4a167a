#pragma once

#include <string>

#include "story/StageNode.h"
#include "story/nodes/ImageNode.h"

namespace qel {

/// The scenery of the scene, as a node. "changeTexture" changes the scenery; all other nodes stay where they are.
class BackgroundNode : public StageNode {
 public:
  using Config = StageNodeProps;
  BackgroundNode(RootNode& scene, std::string id, const Config&) : StageNode(scene, std::move(id)) {}
  void changeTexture(const ImageNode::Change& args);

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }
};

}  // namespace qel
