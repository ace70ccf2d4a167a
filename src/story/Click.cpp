#include "story/Click.h"

#include <algorithm>

#include "engine/Stage.h"
#include "qel/base/GuideTargets.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/StatisticSystem.h"
#include "qel/base/WaitingManager.h"
#include "qel/utils/Audio.h"
#include "story/RootNode.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"
#include "story/nodes/GuideCueNode.h"
#include "story/nodes/MaskNode.h"

namespace qel {

namespace {
// Seconds for which a target may be missing, as during a change of views, before the tutorial reacts.
constexpr float kAwaySeconds = 1;
// The least opacity of a mask that keeps touches.
constexpr float kLeastDarkness = 0.35f;

/// Whether something covers the target. A player who can touch everything may have opened a popup or begun a story.
bool isCovered(const StoryContext& run) {
  const StoryAgent& story = run.getDirector().getStoryAgent();
  return run.client().scene().popups().getViewCount() > 0 || (story.isRunning() && &run.getAgent() != &story);
}
}  // namespace

std::optional<BehaviorResult> Click::start() {
  RootNode* scene = context().getScene();
  if (!scene || _args.click.empty()) return BehaviorResult::Success;
  _shown = _found = false;
  _missingSeconds = 0;
  guideMask(context())->mask(_args.mask.touchMask, 0);
  if (!_args.guideAudio.empty()) context().client().get<Audio>().play(_args.guideAudio);
  // Looks for the target in every frame, because it may appear later, move, or be hidden for a while.
  _following = context().client().stage().scheduler().every(0, [this](float seconds) { follow(seconds); });
  if (_args.duration > 0)
    _timeout = context().after(_args.duration, [this] {
      clear();
      finish(BehaviorResult::Success);
    });
  follow(0);
  return {};
}

void Click::follow(float seconds) {
  StoryContext& run = context();
  auto& cue = static_cast<GuideCueNode&>(*run.getScene()->getChildById("guider"));
  MaskNode& mask = *guideMask(run);
  Node* target = run.client().guideTargets().find(_args.click);
  if (!target || (!_args.mask.touchMask && isCovered(run))) {
    mask.closeHole();
    cue.hide();
    _shown = false;
    return waitForTarget(seconds);
  }
  _found = true;
  _missingSeconds = 0;
  // A mask that keeps touches always darkens the screen, so that the player notices it.
  if (!_shown)
    mask.mask(_args.mask.touchMask,
              _args.mask.touchMask ? std::max(_args.mask.opacity, kLeastDarkness) : _args.mask.opacity);
  Rect area = target->worldBounds();
  const Vec2 offset = _args.offset.size() == 2 ? Vec2{_args.offset[0], _args.offset[1]} : Vec2{};
  const Vec2 middle = Vec2{area.x + area.width / 2, area.y + area.height / 2} + offset;
  if (_args.clickSize.size() == 2) {
    area.width = _args.clickSize[0];
    area.height = _args.clickSize[1];
  }
  area = {middle.x - area.width / 2, middle.y - area.height / 2, area.width, area.height};
  mask.openHole(area, [this] { tapped(); });
  if (std::exchange(_shown, true)) return cue.moveTo(area);
  cue.point(area, _args);
  showSkip(run, _args.mask, _args.click);
}

void Click::waitForTarget(float seconds) {
  // The server's answer may bring the target.
  if (context().client().get<WaitingManager>().showing()) return;
  _missingSeconds += seconds;
  if (_missingSeconds < kAwaySeconds) return;
  // Without a mask the player could leave the target, and did so, or something has covered it before he saw it. The
  // tutorial begins again another time.
  const bool isLeft = _found || (!_args.mask.noSkip && isCovered(context()));
  if (isLeft && !_args.mask.touchMask) return context().getAgent().stop();
  if (_args.mask.noSkip) {
    clear();
    return finish(BehaviorResult::Success);
  }
  // A target that was never there may still come. After some seconds the tutorial counts as done, because nothing is
  // left to do in it.
  if (!_found) {
    if (_missingSeconds < kGuidePatience - kAwaySeconds / 2) return;
    BaseStoryAgent& agent = context().getAgent();
    agent.save({agent.getCurrentScriptName()});
    return agent.stop();
  }
  guideMask(context())->hideMask();
  context().getScene()->getChildById("guideSkipButton")->hide();
  // The player has gone elsewhere. After a while the tutorial stops, so that others can run, and begins again another
  // time.
  constexpr float kPatience = 15;
  if (_missingSeconds >= kPatience) context().getAgent().stop();
}

void Click::tapped() {
  StoryContext& run = context();
  if (!_args.statisticPoint.empty()) run.client().get<StatisticSystem>().send(_args.statisticPoint, "guideflow");
  run.setVar("isFollowed", true);
  clear();
  // The step ends first, because what the tap opens may report to the next step at once.
  Client& client = run.client();
  const std::string key = _args.click;
  finish(BehaviorResult::Success);
  client.guideTargets().press(key);
}

void Click::clear() {
  _following.disconnect();
  _timeout.disconnect();
  if (RootNode* scene = context().getScene()) {
    guideMask(context())->hideMask();
    scene->getChildById("guider")->hide();
    scene->getChildById("guideSkipButton")->hide();
  }
}

void Click::abort(std::optional<BehaviorResult> result) {
  if (isRunning()) clear();
  BaseBehaviorNode::abort(result);
}

}  // namespace qel
