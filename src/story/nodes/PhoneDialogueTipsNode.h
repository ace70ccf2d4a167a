#pragma once

#include <string>

#include "story/nodes/FrontNode.h"

namespace qel {

/// Announces a phone call: a cup comes down on its string and shakes. A tap answers the call; without one it is
/// answered after two seconds.
class PhoneDialogueTipsNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  struct Show {
    // The caller's model, and the text key of the caller's name.
    std::string modelId, text;
    FIELDS(modelId, text)
  };
  PhoneDialogueTipsNode(RootNode& scene, std::string id, const Config& config);
  void show(const Show& args, ActionDefinition::Done done);
  bool onTouch(const Touch& touch) override;
  bool hits(Vec2) const override { return _done != nullptr; }

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  void answer();
  ActionDefinition::Done _done;
};

}  // namespace qel
