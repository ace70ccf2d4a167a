#include "story/InvokeAction.h"

#include "story/RootNode.h"
#include "story/StoryContext.h"

namespace qel {

std::optional<BehaviorResult> InvokeAction::start() {
  RootNode* scene = context().getScene();
  StageNode* actor = scene ? scene->getChildById(_actor) : nullptr;
  const ActionDefinition* definition = actor ? actor->getActionDefinition(_action) : nullptr;
  if (!definition) return BehaviorResult::Success;
  // An action that an earlier run of this step has started must not end the present run.
  const auto ended = [this, run = _run = std::make_shared<int>(0)] {
    if (run == _run) finish(BehaviorResult::Success);
  };
  // A node that is removed before its action is over ends the step, too.
  _gone = actor->removed().connect(ended);
  auto stop = definition->start(*actor, _args, ended);
  if (isRunning() && stop)
    _stop = [stop = std::move(stop), alive = actor->bind([](const std::function<void()>& halt) { halt(); })]() mutable {
      alive(stop);
    };
  return {};
}

void InvokeAction::abort(std::optional<BehaviorResult> result) {
  if (const auto stop = isRunning() ? std::exchange(_stop, {}) : nullptr) stop();
  BaseBehaviorNode::abort(result);
}

}  // namespace qel
