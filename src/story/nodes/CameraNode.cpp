/*
 * Moves and scales the stage node to act as a camera, and passes each new position through
 * within(). Pans and zooms are actions with different tags, so a new one replaces its own kind and
 * can run beside the other. After movingshot() without `oneshot`, update() keeps following the
 * node.
 */
#include "story/nodes/CameraNode.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/Action.h"
#include "story/RootNode.h"

namespace qel {

namespace {

// Drops the part of the way that the move type excludes; kBoth keeps both parts.
Vec2 along(CameraMoveType type, Vec2 way) {
  return {type == CameraMoveType::kVertical ? 0 : way.x, type == CameraMoveType::kHorizontal ? 0 : way.y};
}

}  // namespace

Vec2 CameraNode::within(Vec2 position, float scale, const std::vector<float>& range) const {
  const Size screen = getScene().size();
  const auto keep = [&](float at, float length, std::size_t axis) {
    // The room is what the zoomed stage has beyond the screen on each side. A length of 1000 at
    // scale 1.5 gives 250, so positions from 250 to 750; at scale 1 only 500 is left.
    float room = std::max(0.0f, (scale - 1) * length / 2);
    // A range can only narrow the room: 1200 for a length of 1000 allows 100 on each side.
    if (range.size() == 2) room = std::min(room, std::abs(range[axis] - length) / 2);
    return std::clamp(at, length / 2 - room, length / 2 + room);
  };
  return {keep(position.x, screen.width, 0), keep(position.y, screen.height, 1)};
}

ActionDefinition::Stop CameraNode::pan(Vec2 from, Vec2 way, const Move& args, ActionDefinition::Done done) {
  static constexpr int kTag = 1;
  Node& stage = getScene().getStageRenderNode();
  stage.stopActionsByTag(kTag);
  // Limited anew in each frame, because a zoom may run at the same time, and the room to move grows with it.
  stage.run(sequence({progress(args.duration,
                               [this, from, way, range = args.range](Node& node, float share) {
                                 // Counted from the unlimited start each time, so a position cut
                                 // off at the edge doesn't shift the rest of the way.
                                 node.setPosition(within(from + way * Ease::sine(share), node.scale().x, range));
                               }),
                      call(std::move(done))})
                .tagWith(kTag));
  return [&stage] { stage.stopActionsByTag(kTag); };
}

ActionDefinition::Stop CameraNode::moveTo(const Move& args, ActionDefinition::Done done) {
  const Size screen = getScene().size();
  const Vec2 at = args.position.size() == 2 ? Vec2{args.position[0], args.position[1]} : Vec2{};
  _wanted.reset();
  // With a screen 1000 wide, a point at 700 gives a way of -200: the stage goes left.
  return pan(getScene().getStageRenderNode().position(),
             along(args.moveType, {screen.width / 2 - at.x, screen.height / 2 - at.y}), args, std::move(done));
}

ActionDefinition::Stop CameraNode::moveBy(const Move& args, ActionDefinition::Done done) {
  const Vec2 by = args.deltaPosition.size() == 2 ? Vec2{args.deltaPosition[0], args.deltaPosition[1]} : Vec2{};
  // If the stage may go from 400 to 600 and stands at 500, moving by 300 wants 200 but stops at
  // 400. Moving by -300 then starts from 200 and ends at 500.
  const Vec2 from = _wanted.value_or(getScene().getStageRenderNode().position()), way = along(args.moveType, by * -1);
  _wanted = from + way;
  return pan(from, way, args, std::move(done));
}

ActionDefinition::Stop CameraNode::scaleTo(const Scale& args, ActionDefinition::Done done) {
  static constexpr int kTag = 2;
  Node& stage = getScene().getStageRenderNode();
  stage.stopActionsByTag(kTag);
  // Below 1 the stage would no longer cover the screen.
  const float from = stage.scale().x, to = std::clamp(args.scale, 1.0f, 4.0f);
  const Vec2 middle{getScene().size().width / 2, getScene().size().height / 2};
  _wanted.reset();
  stage.run(sequence({progress(args.duration,
                               [this, from, to, middle](Node& node, float share) {
                                 // The position comes from the frame before, so it grows by the
                                 // ratio to that frame's scale. From scale 2 to 3, a position 100
                                 // off the middle becomes 150 off.
                                 const float before = node.scale().x, now = from + (to - from) * Ease::sine(share);
                                 node.setScale(now);
                                 // What was in the middle of the screen stays there.
                                 node.setPosition(within(middle + (node.position() - middle) * (now / before), now));
                               }),
                      call(std::move(done))})
                .tagWith(kTag));
  return [&stage] { stage.stopActionsByTag(kTag); };
}

std::optional<Vec2> CameraNode::wayTo(const std::string& id) const {
  const StageNode* node = id.empty() ? nullptr : getScene().getChildById(id);
  if (!node) return {};
  // Measured in the scene, so the present pan and zoom are already included.
  const Vec2 at = getScene().fromWorld(node->toWorld({}));
  return Vec2{getScene().size().width / 2 - at.x, getScene().size().height / 2 - at.y};
}

ActionDefinition::Stop CameraNode::movingshot(const Move& args, ActionDefinition::Done done) {
  _follows = {};
  const auto way = wayTo(args.focus);
  // If the node isn't found, the step is done at once, and any earlier following has ended too.
  if (!way) return done(), ActionDefinition::Stop();
  _wanted.reset();
  if (!args.oneshot) _follows = args;
  _seen = getScene().getChildById(args.focus)->position();
  needUpdates(!args.oneshot);
  return pan(getScene().getStageRenderNode().position(), along(args.moveType, *way), args, std::move(done));
}

void CameraNode::update(float) {
  Node& stage = getScene().getStageRenderNode();
  const auto way = wayTo(_follows.focus);
  // Returning before _seen is updated means that a move of the node during an action is caught up
  // with afterwards.
  if (!way || stage.hasActions()) return;
  // Where a step has moved the camera meanwhile, it stays until the followed node moves again.
  const Vec2 at = getScene().getChildById(_follows.focus)->position();
  if (std::exchange(_seen, at) == at) return;
  _wanted.reset();
  stage.setPosition(within(stage.position() + along(_follows.moveType, *way), stage.scale().x, _follows.range));
}

const ActionTable& CameraNode::table() {
  static const ActionTable kActions{{"moveTo", actions::make(&CameraNode::moveTo)},
                                    {"moveBy", actions::make(&CameraNode::moveBy)},
                                    {"scaleTo", actions::make(&CameraNode::scaleTo)},
                                    {"movingshot", actions::make(&CameraNode::movingshot)}};
  return kActions;
}

}  // namespace qel
