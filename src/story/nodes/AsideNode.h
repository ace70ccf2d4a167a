#pragma once

#include <string>
#include <vector>

#include "story/StageNode.h"

namespace qel {

class Narration;

/// Shows texts between two scenes, one after another. Each waits for a tap.
class AsideNode : public StageNode {
 public:
  using Config = StageNodeProps;
  struct Play {
    std::vector<std::string> texts;
    FIELDS(texts)
  };
  AsideNode(RootNode& scene, std::string id, const Config& config);

  void play(const Play& args, ActionDefinition::Done done);
  bool completeText() override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  void next();

  Narration& _narration;
  std::vector<std::string> _texts;
  std::size_t _next = 0;
  ActionDefinition::Done _done;
};

}  // namespace qel
