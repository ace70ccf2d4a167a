#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "story/nodes/GuideCueNode.h"

namespace qel {

/// Lights up places of the screen and explains them. A tap anywhere goes on, and does nothing else.
class ExhibitionNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  struct Show {
    // Keys of GuideTargets.
    std::vector<std::string> ids;
    // The sizes of the lit places. A place without a size here is a little larger than its target.
    std::vector<std::vector<float>> contentSizes;
    std::optional<Click::Text> text;
    std::optional<Click::Say> say;
    std::string guideAudio;
    FIELDS(ids, contentSizes, text, say, guideAudio)
  };
  ExhibitionNode(RootNode& scene, std::string id, const Config& config);

  /// Targets that aren't on the screen are left out. If no target is on the screen, the action ends at once.
  ActionDefinition::Stop exhibit(const Show& args, ActionDefinition::Done done);

  bool onTouch(const Touch& touch) override;
  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  GuideCueNode& cue();
  void end();
  Rect lightUp();
  Show _shown;
  // The lit places, in this node's space.
  std::vector<Rect> _lit;
  ActionDefinition::Done _done;
};

}  // namespace qel
