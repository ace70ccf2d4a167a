/*
 * Plays a clip in a loop, once or up to a chosen frame, and can keep it over a puppet's head.
 * _over holds that puppet's id, by which update() follows the head.
 */
#include "story/nodes/AnimationNode.h"

#include <algorithm>

#include "engine/Clip.h"
#include "story/RootNode.h"

namespace qel {

AnimationNode::AnimationNode(RootNode& scene, std::string id, const Config& config)
    : StageNode(scene, std::move(id)), _clip(make<Clip>(config.resource)) {
  _clip.stop();
  setVisible(false);
  setTouchable(false);
  needUpdates(true);
}

void AnimationNode::setVolatileProps(const StageNodeProps& props) {
  StageNode::setVolatileProps(props);
  // Only an explicit false takes the mark off. The puppet is looked up before _over is cleared,
  // because the lookup needs the id.
  if (props.visible && !*props.visible) {
    if (FaceOwner* who = markedPuppet()) who->setMark("");
    _over.clear();
  }
}

FaceOwner* AnimationNode::markedPuppet() const {
  return _over.empty() ? nullptr : dynamic_cast<FaceOwner*>(getScene().getChildById(_over));
}

void AnimationNode::play(const Play& args, ActionDefinition::Done done) {
  _over = args.over;
  if (FaceOwner* who = markedPuppet()) who->setMark(getId());
  // Moves the mark to the head before it shows, so that it doesn't appear at its old place first.
  update(0);
  setVisible(true);
  if (args.loop) {
    _clip.play(1.0f);
    // A loop has no end to wait for, so the step is done at once.
    return done();
  }
  _ended = _clip.onEnd([this, done = std::move(done)] {
    // Moved to a local first, so that done() can start another play and set _ended anew.
    const Connection once = std::move(_ended);
    done();
  });
  _clip.playOnce();
}

void AnimationNode::playWithFrame(const PlayFrames& args, ActionDefinition::Done done) {
  const float from = args.frames.size() == 2 ? args.frames[0] : 1;
  const float to = args.frames.size() == 2 ? args.frames[1] : static_cast<float>(_clip.totalFrames());
  // In a clip of 30 frames, {10, 50} plays from 10 to 30, and {20, 5} starts and ends at 5.
  const float last = std::clamp(to, 1.0f, static_cast<float>(_clip.totalFrames()));
  setVisible(true);
  _clip.setSpeed(std::max(0.1f, args.speed));
  _ended = _clip.onFrame(last, [this, done = std::move(done)] {
    const Connection once = std::move(_ended);
    done();
  });
  _clip.playTo(last, std::min(from, last));
}

void AnimationNode::update(float) {
  if (const FaceOwner* who = markedPuppet()) setPosition(who->overHead() + Vec2{0, 26});
}

const ActionTable& AnimationNode::table() {
  static const ActionTable kActions{{"play", actions::make(&AnimationNode::play)},
                                    {"playWithFrame", actions::make(&AnimationNode::playWithFrame)}};
  return kActions;
}

}  // namespace qel
