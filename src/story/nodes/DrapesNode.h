#pragma once

#include <string>

#include "story/StageNode.h"

namespace qel {

/// The red curtain, open at first. It hides the stage while things change there. Texts between two scenes are shown in
/// front of it.
class DrapesNode : public StageNode {
 public:
  using Config = StageNodeProps;
  struct Draw {
    float duration = 0.3f;
    FIELDS(duration)
  };
  DrapesNode(RootNode& scene, std::string id, const Config& config);

  void close(const Draw& args, ActionDefinition::Done done);
  void open(const Draw& args, ActionDefinition::Done done);
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  void drawTo(float share, float seconds, ActionDefinition::Done done);

  // How far the curtain is closed: 0 is open, 1 is closed.
  float _share = 0;
};

}  // namespace qel
