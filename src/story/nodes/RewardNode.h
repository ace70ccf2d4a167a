/*
 * Declares a story step that puts up rewards and holds the step's callback until a tap closes
 * them.
 */
#pragma once

#include <string>

#include "qel/gameplay/reward/model/Reward.h"
#include "story/nodes/FrontNode.h"

namespace qel {

/// Shows rewards in the middle of a story.
class RewardNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  struct Show {
    Rewards rewards;
    FIELDS(rewards)
  };
  RewardNode(RootNode& scene, std::string id, const Config& config);
  void show(const Show& args, ActionDefinition::Done done);
  bool onTouch(const Touch& touch) override;
  bool hits(Vec2) const override { return _done != nullptr; }

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  // Empty while no rewards are shown. hits() reads it, so touches miss the node once it is
  // cleared.
  ActionDefinition::Done _done;
};

}  // namespace qel
