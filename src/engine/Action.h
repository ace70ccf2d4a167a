#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/Geometry.h"

namespace qel {

class Node;

/// Something that happens to a node over time. A value: one action may run on many nodes.
///
///   node.run(sequence({moveBy(0.3f, {0, 60}).eased(Ease::outBack), delay(0.5f), removeSelf()}));
class Action {
 public:
  /// One run of an action on one node. It is made when the run starts, and reads the node's state then.
  struct Run {
    virtual ~Run() = default;
    /// Moves the run on by `seconds`. Returns the seconds left over at its end, or a negative number while it goes on.
    virtual float step(Node& node, float seconds) = 0;
  };
  using Make = std::function<std::unique_ptr<Run>(Node&)>;

  explicit Action(Make make, float duration) : _make(std::move(make)), _duration(duration) {}
  std::unique_ptr<Run> start(Node& node) const { return _make(node); }
  float duration() const { return _duration; }

  /// The same action with its time bent by a curve of Ease. Curves that overshoot do so only for single movements; a
  /// sequence stays between its ends.
  Action eased(float (*ease)(float)) const;
  Action tagWith(int tag) const;
  int tag() const { return _tag; }
  /// A factor of 2 runs twice as fast.
  Action atSpeed(float factor) const;

 private:
  Make _make;
  float _duration;
  int _tag = 0;
};

/// Curves that bend the time of an action. All lead from 0 to 1.
namespace Ease {
float linear(float t);
float inQuad(float t);
float outQuad(float t);
float inOutQuad(float t);
float inCubic(float t);
float outCubic(float t);
float inOutCubic(float t);
float inSine(float t);
float outSine(float t);
// Slow at both ends.
float sine(float t);
float inExpo(float t);
float outExpo(float t);
float inBack(float t);
float outBack(float t);
float inOutBack(float t);
float outElastic(float t);
float inBounce(float t);
float outBounce(float t);
}  // namespace Ease

// --- order
Action sequence(std::vector<Action> actions);
Action together(std::vector<Action> actions);
Action repeat(Action action, int times);
Action repeatForever(Action action);
Action delay(float seconds);
Action call(std::function<void()> callback);
Action callWithNode(std::function<void(Node&)> callback);
/// Calls back after the delay, and never when the node is gone by then or its actions were stopped.
Action callAfter(float seconds, std::function<void()> callback);
Action removeSelf();
Action show();
Action hide();

// --- place
Action moveTo(float seconds, Vec2 position);
Action moveBy(float seconds, Vec2 distance);
Action jumpTo(float seconds, Vec2 position, float height, int jumps);
Action jumpBy(float seconds, Vec2 distance, float height, int jumps);
Action bezierTo(float seconds, Vec2 control1, Vec2 control2, Vec2 end);
Action scaleTo(float seconds, Vec2 scale);
Action scaleTo(float seconds, float scale);
Action scaleBy(float seconds, float factor);
Action rotateTo(float seconds, float degrees);
Action rotateBy(float seconds, float degrees);

// --- looks
Action fadeTo(float seconds, float opacity);
Action fadeIn(float seconds);
Action fadeOut(float seconds);
Action blink(float seconds, int times);
Action tintTo(float seconds, Color color);
Action brightnessTo(float seconds, float offset);
/// Fades the node through the alpha of its colour transform, from 0 to 1, and leaves its opacity alone.
Action cascadeFadeTo(float seconds, float alpha);

// --- the game's own
/// Shakes the node sideways, `frequency` times to and fro, by less and less of `strength` pixels, and puts it back.
Action rock(float frequency = 8, float strength = 6);
/// Enlarges the node by a twentieth and shrinks it back. With repeatForever it pulses.
Action swell(float seconds = 1);
/// Fades the node to a third of its opacity and back. With repeatForever it pulses.
Action pulse(float seconds);
/// Counts from one whole number to another; the callback gets each number once.
Action scrollNumber(float seconds, double from, double to, std::function<void(Node&, double number)> refresh);
/// Calls back every frame with the share of `seconds` that has passed, at last with 1.
Action progress(float seconds, std::function<void(Node&, float share)> callback);

}  // namespace qel
