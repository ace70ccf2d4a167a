#include "story/EnterScene.h"

#include "engine/Stage.h"
#include "qel/base/Client.h"
#include "story/RootNode.h"
#include "story/StoryContext.h"
#include "story/StoryScript.h"
#include "story/StorySteps.h"

namespace qel {

EnterScene::EnterScene(std::shared_ptr<const StoryScript> script, const std::string& scene)
    : _script(std::move(script)) {
  for (const StoryScript::Scene& each : _script->scenes)
    if (each.name == scene) _steps = makeStep(each.steps);
}

EnterScene::~EnterScene() = default;

std::optional<BehaviorResult> EnterScene::start() {
  RootNode& root = RootNode::make(context(), _script);
  root.uncovered([this, &root] {
    // Ignores the rest of a burst of taps that was meant for the screen before, such as for a battle's last card.
    if (!root.getPlace().empty()) context().client().stage().protect(root);
    _steps->run(context(), [this](BaseBehaviorNode&, BehaviorResult) {
      leave();
      finish(BehaviorResult::Success);
    });
  });
  return {};
}

void EnterScene::leave() {
  if (RootNode* scene = context().getScene()) scene->leave();
  context().setScene(nullptr);
}

void EnterScene::abort(std::optional<BehaviorResult> result) {
  if (isRunning()) {
    _steps->abort();
    leave();
  }
  BaseBehaviorNode::abort(result);
}

}  // namespace qel
