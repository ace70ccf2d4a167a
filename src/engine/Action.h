#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/Geometry.h"

namespace qel {

class Node;

/// Something that happens to a node over time. A value: one action may run on many nodes.
///
///   node.run(sequence({moveBy(0.3f, {0, 60}).eased(Ease::OutBack), delay(0.5f), removeSelf()}));
class Action {
 public:
  /// A run of an action on one node; made when it starts, so it reads the node's state then.
  struct Run {
    virtual ~Run() = default;
    /// Goes on by `seconds`. Returns what is left of them once the run is over, or a negative number while it goes on.
    virtual float step(Node& node, float seconds) = 0;
  };
  using Make = std::function<std::unique_ptr<Run>(Node&)>;

  explicit Action(Make make, float duration) : _make(std::move(make)), _duration(duration) {}
  std::unique_ptr<Run> start(Node& node) const { return _make(node); }
  float duration() const { return _duration; }

  Action eased(float (*ease)(float)) const;
  Action tagWith(int tag) const;
  int tag() const { return _tag; }
  /// 2 runs twice as fast.
  Action atSpeed(float factor) const;

 private:
  Make _make;
  float _duration;
  int _tag = 0;
};

/// Curves from 0 to 1.
namespace Ease {
float linear(float t);
float inQuad(float t);
float outQuad(float t);
float inOutQuad(float t);
float inCubic(float t);
float outCubic(float t);
float inOutCubic(float t);
float inBack(float t);
float outBack(float t);
float sine(float t);
float outElastic(float t);
float outBounce(float t);
}  // namespace Ease

Action sequence(std::vector<Action> actions);
Action together(std::vector<Action> actions);
Action repeat(Action action, int times);
Action repeatForever(Action action);
Action delay(float seconds);
Action call(std::function<void()> callback);
Action callWithNode(std::function<void(Node&)> callback);
Action removeSelf();
Action show();
Action hide();

Action moveTo(float seconds, Vec2 position);
Action moveBy(float seconds, Vec2 distance);
Action jumpBy(float seconds, Vec2 distance, float height, int jumps);
Action bezierTo(float seconds, Vec2 control1, Vec2 control2, Vec2 end);
Action scaleTo(float seconds, Vec2 scale);
Action scaleTo(float seconds, float scale);
Action rotateTo(float seconds, float degrees);
Action rotateBy(float seconds, float degrees);
Action fadeTo(float seconds, float opacity);
Action fadeIn(float seconds);
Action fadeOut(float seconds);
Action tintTo(float seconds, Color color);
Action brightnessTo(float seconds, float offset);
/// Calls back every frame with the share done, at last with 1.
Action progress(float seconds, std::function<void(Node&, float share)> callback);

}  // namespace qel
