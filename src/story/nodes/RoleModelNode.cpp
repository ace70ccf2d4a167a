/*
 * Moves a whole puppet for story scripts: it plays movements or parts of them and walks across the
 * stage. The table leads script actions to these methods, which call done when their step is over.
 * Parts of movements and walks run as tagged sequences, and the function they return stops them by
 * that tag. Apart from this, update() corrects the puppet's height and fades it against its own
 * portrait, which it finds in the scene by the hero's name.
 */
#include "story/nodes/RoleModelNode.h"

#include <algorithm>
#include <cmath>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "story/RootNode.h"
#include "story/StoryRecipes.h"
#include "story/nodes/PortraitNode.h"

namespace qel {

namespace {

constexpr float kRoleScale = 1.15f;
// Frames a second.
constexpr float kFrames = 30;

/// The puppet's movement for a name in a script. Scripts name more movements than puppets have.
std::string movementOf(const std::string& name) {
  return name == "skill4" || name == "skill5" ? "unique" : name == "stage" ? "getup" : name;
}

}  // namespace

RoleModelNode::RoleModelNode(RootNode& scene, std::string id, const Config& config)
    : StageNode(scene, std::move(id)), _hero(heroOfModel(config.modelId)) {
  _figure = &make<Figure>(_hero, kRoleScale);
  setTouchable(false);
  needUpdates(true);
}

void RoleModelNode::update(float) {
  // Scripts use the whole screen as their floor. The stage's floor begins behind its edge, so puppets near the edge
  // stand higher.
  constexpr float kEdge = 95, kSlope = 0.25f;
  _figure->setPosition(0, (kEdge - kSlope * position().y) / scale().y);
  // A puppet is hidden while it stands behind its own portrait.
  constexpr float kPortrait = 190;
  const auto* portrait = dynamic_cast<const PortraitNode*>(getScene().getChildById(_hero));
  const bool isBehind = portrait && portrait->visible() && std::abs(portrait->position().x - position().x) < kPortrait;
  // The two opacities add up to 255: a portrait fading in at 100 leaves the puppet at 155, and a
  // full one hides it.
  _figure->setOpacity(isBehind ? 255 - portrait->opacity() : 255);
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
    // The connection moves into a local first, so that done() can start the next movement and
    // store its connection in _ended.
    const Connection once = std::move(_ended);
    done();
  });
}

ActionDefinition::Stop RoleModelNode::playWithFrame(const PlayFrames& args, ActionDefinition::Done done) {
  const float from = args.frames.size() == 2 ? args.frames[0] : 0, to = args.frames.size() == 2 ? args.frames[1] : 0;
  const float speed = std::max(0.1f, args.speed), lasts = std::max(0.0f, to - from) / kFrames;
  const std::string name = movementOf(args.name);
  // The same movement goes on from the pose where the last part froze; otherwise it is played anew
  // and moved to its first frame. A movement of 2 seconds with frames {15, 45} starts at 0.5
  // seconds; one of 1 second with {30, 60} starts at 0, so that the whole part still fits.
  if (from <= 1 || _figure->animation() != name) {
    _figure->play(name);
    // The part before may have left the speed at 0, so it is reset before update() moves the pose
    // forward.
    _figure->setSpeed(1);
    // Scripts count more frames than some movements have. Then the end of the movement is meant.
    _figure->update(std::clamp(_figure->duration(name) - lasts, 0.0f, std::max(0.0f, from) / kFrames));
  }
  _figure->setSpeed(speed);
  static constexpr int kTag = 65538;
  // Frames 10 to 40 at speed 2 take 30 / 30 / 2 = 0.5 seconds.
  run(sequence({delay(lasts / speed), call([this, done = std::move(done)] {
                  _figure->setSpeed(0);
                  done();
                })})
          .tagWith(kTag));
  return [this] { stopActionsByTag(kTag); };
}

// Serves roleMoveTo and roleMoveBy alike: a given position wins over deltaPosition.
ActionDefinition::Stop RoleModelNode::walk(const Walk& args, ActionDefinition::Done done) {
  static constexpr int kTag = 65539;
  Vec2 way;
  if (args.deltaPosition.size() == 2) way = {args.deltaPosition[0], args.deltaPosition[1]};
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

}  // namespace qel
