#include "story/InvokeAction.h"

#include "story/RootNode.h"
#include "story/StoryContext.h"

namespace qel {

std::optional<BehaviorResult> InvokeAction::start() {
  RootNode* scene = context().getScene();
  StageNode* actor = scene ? scene->getChildById(_actor) : nullptr;
  const ActionDefinition* definition = actor ? actor->getActionDefinition(_action) : nullptr;
  if (!definition) return BehaviorResult::Success;
  // The node may go before it reports, and a later run must not be ended by an earlier one.
  auto stop = definition->start(*actor, _args, [this, run = _run = std::make_shared<int>(0)] {
    if (run == _run) finish(BehaviorResult::Success);
  });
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
