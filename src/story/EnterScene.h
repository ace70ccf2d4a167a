#pragma once

#include <memory>
#include <optional>
#include <string>

#include "story/BehaviorNodes.h"

namespace qel {

struct StoryScript;

/// Builds the stage of a script over the present screen, plays one of its scenes there, and takes it down again.
class EnterScene : public BaseBehaviorNode {
 public:
  EnterScene(std::shared_ptr<const StoryScript> script, const std::string& scene);
  ~EnterScene() override;
  void abort(std::optional<BehaviorResult> result = {}) override;

 protected:
  std::optional<BehaviorResult> start() override;

 private:
  void leave();
  std::shared_ptr<const StoryScript> _script;
  std::unique_ptr<BaseBehaviorNode> _steps;
};

}  // namespace qel
