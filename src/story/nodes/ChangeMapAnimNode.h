#pragma once

#include <string>

#include "story/StageNode.h"

namespace qel {

/// A card on threads that tells the place and time of the scene.
class ChangeMapAnimNode : public StageNode {
 public:
  using Config = StageNodeProps;
  struct Play {
    // `bgRes` is the scenery, the others are text keys.
    std::string bgRes, placeName, time;
    FIELDS(bgRes, placeName, time)
  };
  ChangeMapAnimNode(RootNode& scene, std::string id, const Config& config);
  void play(const Play& args, ActionDefinition::Done done);

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }
};

}  // namespace qel
