/*
 * Animates story puppets: large portraits that turn and talk, whole figures that walk and play
 * movements, and clips that can hang over a head. Script actions enter through the two table()
 * functions, and a step reports its end through done, at once for loops and otherwise when a
 * movement, clip or timed sequence is over. A clip finds its bearer by id in the scene, changes
 * its face with setMark() and follows its overHead() in update(). Portraits have no table here:
 * lookAt(), setForward() and setTalking() store state that update() turns into direction and
 * mouth.
 */
#include "story/nodes/PuppetNodes.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Figure.h"
#include "story/RootNode.h"
#include "story/StoryRecipes.h"

namespace qel {

namespace {

/// A portrait's scale is 0.8 as a rule; its puppet is then two and a half times as large as in a battle, and stands so
/// deep behind the stage's edge that its face is above the box.
constexpr float kPortraitScale = 2.5f / 0.8f;
constexpr float kDepth = 130;
constexpr float kLeastNeck = 275;  // children stand on a box, so that they are seen, too
constexpr float kRoleScale = 1.15f;
constexpr float kFrames = 30;  // a second

struct Face {
  std::string_view mark, eyes, mouth;
};
constexpr std::array<Face, 9> kFaces{{{"anger", "fierce", "shout"},
                                      {"speechless", "closed", "flat"},
                                      {"questionMask", "wide", "flat"},
                                      {"twoExclamationPoint", "wide", "shout"},
                                      {"habijabi", "fierce", "wobble"},
                                      {"sweats", "wide", "wobble"},
                                      {"music", "shut", "smile"},
                                      {"intAndQuesMask", "wide", "shout"},
                                      {"love", "bright", "grin"}}};

/// Scripts count more blows than a puppet has.
std::string movementOf(const std::string& name) {
  return name == "skill4" || name == "skill5" ? "unique" : name == "stage" ? "getup" : name;
}

}  // namespace

// Matches by prefix, because AnimationNode passes its node id: an id such as "sweats2" still finds
// "sweats". An unknown or empty mark clears both names, which gives the figure its own face. The
// names are kept, since a talking portrait returns to them.
void FaceOwner::setMark(std::string_view mark) {
  const auto face = std::find_if(kFaces.begin(), kFaces.end(),
                                 [mark](const Face& known) { return mark.starts_with(known.mark); });
  _eyes = face == kFaces.end() ? "" : face->eyes;
  _mouth = face == kFaces.end() ? "" : face->mouth;
  _figure->setFace(_eyes, _mouth);
}

// --- portraits

PortraitNode::PortraitNode(RootNode& scene, std::string id, const Config& config)
    : StageNode(scene, std::move(id)),
      _modelId(heroOfModel(config.modelId)),
      _portraitScale(config.scale.value_or(1)) {
  _figure = &make<Figure>(_modelId, kPortraitScale);
  _figure->update(0);
  const float tooSmall = std::max(0.0f, kLeastNeck - _figure->joint("head").y);
  // Dividing by the node's scale cancels it, so at full scale the puppet sinks 130 units in the
  // parent's space. With the head at 200 and a scale of 0.8 this gives 75 - 162.5 = -87.5; a head
  // at 275 or higher adds no lift.
  _figure->setPosition(0, tooSmall - kDepth / _portraitScale);
  setTouchable(false);
  needUpdates(true);
}

void PortraitNode::setVolatileProps(const StageNodeProps& props) {
  StageNode::setVolatileProps(props);
  if (props.forward) setForward(*props.forward);
}

Vec2 PortraitNode::overHead() const {
  return position() + Vec2{0, (_figure->position().y + _figure->height()) * scale().y};
}

void PortraitNode::setSpeaking(bool speaks) {
  constexpr int kTag = 65537;
  constexpr float kSeconds = 0.1f;
  const Color light = speaks ? Color{} : Color::hex(0xB8B8C4);
  // Both actions carry one tag, so a quick change of speaker stops the running scale and tint
  // before new ones start. A portrait of scale 0.8 rests at 0.75 while it is not the speaker.
  stopActionsByTag(kTag);
  run(scaleTo(kSeconds, speaks ? _portraitScale : _portraitScale - 0.05f).tagWith(kTag));
  run(tintTo(kSeconds, light).tagWith(kTag));
  if (!speaks) setTalking(false);
}

void PortraitNode::setTalking(bool talks) {
  if (_talks && !talks) _figure->setFace(_eyes, _mouth);
  _talks = talks;
}

void PortraitNode::update(float seconds) {
  const float width = RootNode::kSize.width, moved = position().x - _x;
  _x = position().x;
  // Near a side, a move of more than one unit per update towards that side counts as leaving, and
  // the puppet then faces its way out. On a stage 1000 wide, x = 150 after a step of -5 gives
  // ahead = -5 and a mirrored figure; with _forward at -1 the sign turns round.
  const bool leaves = (_x < 0.2f * width && moved < -1) || (_x > 0.8f * width && moved > 1);
  const float ahead = leaves ? moved : _looksAt.value_or(width / 2) - _x;
  _figure->setScale({(ahead < 0 ? -1.0f : 1.0f) * static_cast<float>(_forward), 1});
  if (!_talks) return;
  constexpr float kSyllable = 0.13f;
  _time = std::fmod(_time + seconds, 2 * kSyllable);
  // One cycle is 0.26 seconds, open for the first half. A mark whose own mouth is "shout" closes
  // to "flat", or else nothing would move.
  _figure->setFace(_eyes, _time < kSyllable ? "shout" : _mouth == "shout" ? "flat" : std::string_view(_mouth));
}

// --- whole puppets

RoleModelNode::RoleModelNode(RootNode& scene, std::string id, const Config& config) : StageNode(scene, std::move(id)) {
  _figure = &make<Figure>(heroOfModel(config.modelId), kRoleScale);
  setTouchable(false);
  needUpdates(true);
}

void RoleModelNode::update(float) {
  // Scripts use the whole screen as their floor; ours begins behind the edge of the stage.
  constexpr float kEdge = 95, kSlope = 0.25f;
  // The division cancels the node's scale. A node at y = 0 is lifted by 95 units, one at 100 by 70
  // and one at 380 not at all; nodes above that are lowered.
  _figure->setPosition(0, (kEdge - kSlope * position().y) / scale().y);
}

void RoleModelNode::setVolatileProps(const StageNodeProps& props) {
  StageNode::setVolatileProps(props);
  if (props.forward) _figure->setScale({*props.forward < 0 ? -1.0f : 1.0f, 1});
}

Vec2 RoleModelNode::overHead() const {
  return position() + Vec2{0, (_figure->position().y + _figure->height()) * scale().y};
}

void RoleModelNode::play(const Play& args, ActionDefinition::Done done) {
  _figure->setSpeed(1);
  _figure->play(movementOf(args.name), args.loop);
  if (args.loop) return done();
  _ended = _figure->onEnd([this, done = std::move(done)] {
    const Connection once = std::move(_ended);
    done();
  });
}

ActionDefinition::Stop RoleModelNode::playWithFrame(const PlayFrames& args, ActionDefinition::Done done) {
  const float from = args.frames.size() == 2 ? args.frames[0] : 0, to = args.frames.size() == 2 ? args.frames[1] : 0;
  const float speed = std::max(0.1f, args.speed);
  const std::string name = movementOf(args.name);
  if (from <= 1 || _figure->animation() != name) _figure->play(name);
  _figure->setSpeed(speed);
  static constexpr int kTag = 65538;
  run(sequence({delay(std::max(0.0f, to - from) / kFrames / speed), call([this, done = std::move(done)] {
                  _figure->setSpeed(0);
                  done();
                })})
          .tagWith(kTag));
  return [this] { stopActionsByTag(kTag); };
}

ActionDefinition::Stop RoleModelNode::walk(const Walk& args, ActionDefinition::Done done) {
  static constexpr int kTag = 65539;
  Vec2 way;
  if (args.deltaPosition.size() == 2) way = {args.deltaPosition[0], args.deltaPosition[1]};
  // A position wins over deltaPosition. It is turned into a distance from where the node stands,
  // since moveBy() needs one.
  if (!args.position.empty()) way = calcPosition(args.position, parent()->size()) - position();
  if (args.duration > 0) {
    _figure->setSpeed(1);
    _figure->play("run", true);
    if (way.x != 0) _figure->setScale({way.x < 0 ? -1.0f : 1.0f, 1});
  }
  run(sequence({moveBy(args.duration, way), call([this, done = std::move(done)] {
                  _figure->play("stand", true);
                  done();
                })})
          .tagWith(kTag));
  return [this] { stopActionsByTag(kTag); };
}

const ActionTable& RoleModelNode::table() {
  static const ActionTable kActions{{"play", actions::make(&RoleModelNode::play)},
                                    {"playWithFrame", actions::make(&RoleModelNode::playWithFrame)},
                                    {"roleMoveTo", actions::make(&RoleModelNode::walk)},
                                    {"roleMoveBy", actions::make(&RoleModelNode::walk)}};
  return kActions;
}

// --- effects and marks

AnimationNode::AnimationNode(RootNode& scene, std::string id, const Config& config)
    : StageNode(scene, std::move(id)), _clip(make<Clip>(config.resource)) {
  _clip.stop();
  setVisible(false);
  setTouchable(false);
  needUpdates(true);
}

void AnimationNode::setVolatileProps(const StageNodeProps& props) {
  StageNode::setVolatileProps(props);
  if (props.visible && !*props.visible) {
    // The face is given back before _over is cleared, because bearer() needs that id.
    if (FaceOwner* who = bearer()) who->setMark("");
    _over.clear();
  }
}

// Looks the bearer up on each call and keeps no pointer to it. The result is null for an empty id
// and for a node that is no FaceOwner, so callers check it.
FaceOwner* AnimationNode::bearer() const {
  return _over.empty() ? nullptr : dynamic_cast<FaceOwner*>(getScene().getChildById(_over));
}

void AnimationNode::play(const Play& args, ActionDefinition::Done done) {
  _over = args.over;
  if (FaceOwner* who = bearer()) who->setMark(getId());
  // Puts the mark over the head before it becomes visible, not one frame later.
  update(0);
  setVisible(true);
  if (args.loop) {
    _clip.play(1.0f);
    return done();
  }
  _ended = _clip.onEnd([this, done = std::move(done)] {
    const Connection once = std::move(_ended);
    done();
  });
  _clip.playOnce();
}

void AnimationNode::playWithFrame(const PlayFrames& args, ActionDefinition::Done done) {
  const float from = args.frames.size() == 2 ? args.frames[0] : 1;
  const float to = args.frames.size() == 2 ? args.frames[1] : static_cast<float>(_clip.totalFrames());
  // The frames are held within the clip: with 24 frames in it, {10, 40} plays from 10 to 24, and
  // {30, 40} passes 24 for both ends.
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
  if (const FaceOwner* who = bearer()) setPosition(who->overHead() + Vec2{0, 26});
}

const ActionTable& AnimationNode::table() {
  static const ActionTable kActions{{"play", actions::make(&AnimationNode::play)},
                                    {"playWithFrame", actions::make(&AnimationNode::playWithFrame)}};
  return kActions;
}

}  // namespace qel
