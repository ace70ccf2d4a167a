#include "story/AddEventListener.h"

#include "story/RootNode.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"

namespace qel {

std::optional<BehaviorResult> AddEventListener::start() {
  if (_args.addEventListener.empty() || _args.listener.empty()) return BehaviorResult::Success;
  StoryContext& run = context();
  StoryDirector& director = run.getDirector();
  if (_args.id.empty()) _args.id = director.unusedListenerId();
  // The listener may outlive this step, but not the run of the script.
  auto handled = bind([this, &director] {
    if (_args.oneshot) director.removeEventListenerById(_args.id);
    if (_args.blocked) finish(BehaviorResult::Success);
  });
  auto listener = [args = _args, &run, handled](const Value& data) mutable {
    StageNode* target = run.getScene() ? run.getScene()->getChildById(args.target) : nullptr;
    // The script names no target, or the target has been removed from the scene.
    if (!target) return handled();
    if (const ActionDefinition* action = target->getActionDefinition(args.listener))
      action->start(*target, action->fault(data).empty() ? data : Value::map(), handled);
  };
  director.registerRemoveEvents(_args.id,
                                director.addEventListener(_args.addEventListener, run.bind(std::move(listener))));
  if (_args.blocked) return {};
  return BehaviorResult::Success;
}

void AddEventListener::abort(std::optional<BehaviorResult> result) {
  if (isRunning()) context().getDirector().removeEventListenerById(_args.id);
  BaseBehaviorNode::abort(result);
}

}  // namespace qel
