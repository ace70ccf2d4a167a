/*
 * Ends a step with success when its signal arrives or its duration runs out, whichever comes
 * first. start() makes the connections, and stopWaiting() drops them together.
 */
#include "story/Wait.h"

#include "qel/base/StatisticSystem.h"
#include "story/RootNode.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"
#include "story/nodes/MaskNode.h"

namespace qel {

namespace {
constexpr const char* kHomeEntered = "enter_home_view";
}  // namespace

std::optional<BehaviorResult> Wait::start() {
  context().client().get<StatisticSystem>().record(
      LogType::kClient, Value::map({{"debugType", "waitListener"}, {"type", "guideDebug"}, {"waitType", _args.wait}}));
  // With no signal to wait for, the step succeeds at once, even if a duration is set.
  if (_args.wait.empty()) return BehaviorResult::Success;
  _listening = context().getDirector().addEventListener(_args.wait, [this](const Value&) {
    if (MaskNode* mask = guideMask(context())) mask->hideMask();
    if (RootNode* scene = context().getScene()) scene->getChildById("guideSkipButton")->hide();
    // The connections go before finish(), so that a timeout still pending can't finish the step a
    // second time.
    stopWaiting();
    finish(BehaviorResult::Success);
  });
  if (_args.mask && guideMask(context())) {
    guideMask(context())->mask(_args.mask->touchMask, _args.mask->opacity);
    _skipOffer = offerSkip(context(), *_args.mask, _args.wait);
  }
  if (_args.duration > 0)
    _timeout = context().after(_args.duration, [this] {
      stopWaiting();
      finish(BehaviorResult::Success);
    });
  // Without a mask the player can go anywhere. Back at home, the player has left what the tutorial waits for. So the
  // tutorial stops, and begins again another time.
  if (!_args.mask && _args.duration <= 0 && _args.wait != kHomeEntered && !context().getAgent().coversScreen())
    _leaving =
        context().getDirector().addEventListener(kHomeEntered, [this](const Value&) { context().getAgent().stop(); });
  // No result yet: the step goes on until a callback calls finish() or something aborts it.
  return {};
}

void Wait::stopWaiting() {
  _leaving.disconnect();
  _listening.disconnect();
  _skipOffer.disconnect();
  _timeout.disconnect();
}

void Wait::abort(std::optional<BehaviorResult> result) {
  // Drops the listeners and the timeout, whose callbacks would otherwise still act on an aborted
  // step.
  if (isRunning()) stopWaiting();
  BaseBehaviorNode::abort(result);
}

}  // namespace qel
