#pragma once

#include <string>

#include "story/nodes/FrontNode.h"

namespace qel {

/// Somebody calls: a cup drops in on its string and shakes. A tap answers; after a while it answers itself.
class PhoneDialogueTipsNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  struct Show {
    // Who calls; the key of the name.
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
