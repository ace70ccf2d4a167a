/*
 * Builds the animations of nodes from runs that are stepped with the seconds that have passed. An
 * Action holds a recipe and a duration; starting it on a node makes a fresh run with its own
 * state. A step returns the seconds it didn't need, or a negative number while the run goes on.
 * Sequences, repeats and wrappers hand this rest on, so chained movements lose no time between
 * steps.
 */
#include "engine/Action.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "common/Number.h"
#include "engine/Node.h"

namespace qel {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;
// What Action::Run::step() returns while the run goes on.
constexpr float kGoesOn = -1;

/// A movement over a fixed time. Where it is depends on the share of that time alone, so any curve may bend it.
struct Tween : Action::Run {
  using Move = std::function<void(Node&, float share)>;

  Tween(float seconds, Move mover) : duration(std::max(seconds, 0.0f)), move(std::move(mover)) {}

  float step(Node& node, float seconds) override {
    elapsed += seconds;
    // Frames rarely add up exactly; a movement that is a ten-thousandth short of its end has arrived.
    const bool over = elapsed + 1e-4f >= duration;
    // A duration of 0, which negative times become too, is over at once, so this never divides by
    // 0.
    const float share = over ? 1 : elapsed / duration;
    move(node, ease ? ease(share) : share);
    // A run may be over slightly before its duration; without the max its rest would be negative
    // and read as kGoesOn. With a duration of 0.5, steps of 0.4 and 0.3 seconds end at share 1 and
    // return 0.2.
    return over ? std::max(elapsed - duration, 0.0f) : kGoesOn;
  }

  float duration;
  float elapsed = 0;
  Move move;
  float (*ease)(float) = nullptr;
};

/// `begin` reads the node when the movement starts and returns what moves it.
Action tween(float seconds, std::function<Tween::Move(Node&)> begin) {
  // `begin` is called once per start, so what a movement remembers, such as where it began,
  // belongs to that run alone.
  return Action(
      [seconds, begin = std::move(begin)](Node& node) { return std::make_unique<Tween>(seconds, begin(node)); },
      seconds);
}

/// Bends the time of a run that isn't a single movement, such as a sequence. Its time never goes back.
struct Warped : Action::Run {
  Warped(std::unique_ptr<Action::Run> run, float seconds, float (*curve)(float))
      : inner(std::move(run)), duration(seconds), ease(curve) {}

  // The inner run gets the difference between the bent time and what it already had. With a
  // duration of 2 and inQuad, the first second gives it 0.5; at 2.5 seconds it gets another 2.
  float step(Node& node, float seconds) override {
    elapsed += seconds;
    const float share = duration > 0 ? std::min(elapsed / duration, 1.0f) : 1;
    // From the end on the real time counts, so that the inner run finishes and returns the right
    // rest. Before that, the clamp cuts off curves that overshoot, such as outBack.
    const float target = share >= 1 ? elapsed : std::clamp(ease(share), 0.0f, 1.0f) * duration;
    const float forward = std::max(target - given, 0.0f);
    given += forward;
    return inner->step(node, forward);
  }

  std::unique_ptr<Action::Run> inner;
  float duration, elapsed = 0;
  // The seconds that `inner` has been moved on by.
  float given = 0;
  float (*ease)(float);
};

struct AtSpeed : Action::Run {
  AtSpeed(std::unique_ptr<Action::Run> run, float by) : inner(std::move(run)), factor(by) {}
  float step(Node& node, float seconds) override {
    const float left = inner->step(node, seconds * factor);
    // The rest is in the inner run's seconds and must be turned back: at factor 2, 0.5 seconds
    // there are 0.25 here. The lower bound avoids a division by 0.
    return left < 0 ? left : left / std::max(factor, 1e-6f);
  }
  std::unique_ptr<Action::Run> inner;
  float factor;
};

// Starts each action only when the one before is over, so a moveTo begins where the last movement
// left the node.
struct Sequence : Action::Run {
  explicit Sequence(std::vector<Action> steps) : actions(std::move(steps)) {}
  float step(Node& node, float seconds) override {
    // One step can finish several actions: if delay(0.3) and a call get 0.5 seconds, the delay
    // returns 0.2 and the call runs in the same step.
    while (next < actions.size()) {
      if (!current) current = actions[next].start(node);
      const float left = current->step(node, seconds);
      if (left < 0) return kGoesOn;
      seconds = left;
      current.reset();
      ++next;
    }
    return seconds;
  }
  std::vector<Action> actions;
  std::size_t next = 0;
  std::unique_ptr<Action::Run> current;
};

struct Together : Action::Run {
  float step(Node& node, float seconds) override {
    float least = seconds;
    bool over = true;
    for (auto& run : runs) {
      if (!run) continue;
      const float left = run->step(node, seconds);
      if (left < 0) {
        over = false;
      } else {
        // The run that ends last has the least time to spare: if runs of 0.2 and 0.3 seconds get
        // 0.5, the rest is 0.2.
        least = std::min(least, left);
        run.reset();
      }
    }
    return over ? least : kGoesOn;
  }
  std::vector<std::unique_ptr<Action::Run>> runs;
};

struct Repeat : Action::Run {
  Repeat(Action what, int times) : action(std::move(what)), left(times) {}
  float step(Node& node, float seconds) override {
    while (left != 0) {
      if (!run) run = action.start(node);
      const float rest = run->step(node, seconds);
      if (rest < 0) return kGoesOn;
      run.reset();
      if (left > 0) --left;
      // An endless action that takes no time runs once a frame; otherwise this loop would never end.
      if (left < 0 && rest >= seconds) return kGoesOn;
      seconds = rest;
    }
    return seconds;
  }
  Action action;
  // How often the action still runs; negative for ever.
  int left;
  std::unique_ptr<Action::Run> run;
};

// Takes no time and returns all its seconds, so what follows in a sequence begins in the same
// step.
struct Call : Action::Run {
  explicit Call(std::function<void(Node&)> what) : callback(std::move(what)) {}
  float step(Node& node, float seconds) override {
    callback(node);
    return seconds;
  }
  std::function<void(Node&)> callback;
};

// Shares outside 0 to 1 go past the ends, which lets curves such as outBack overshoot.
float mix(float from, float to, float share) { return from + (to - from) * share; }
Vec2 mix(Vec2 from, Vec2 to, float share) { return from + (to - from) * share; }

}  // namespace

// A single movement has its share bent and can overshoot; for other runs only the time is bent,
// see Warped. Calling this again on a single movement replaces its curve.
Action Action::eased(float (*ease)(float)) const {
  Action bent = *this;
  bent._make = [make = _make, duration = _duration, ease](Node& node) -> std::unique_ptr<Run> {
    auto run = make(node);
    if (auto* single = dynamic_cast<Tween*>(run.get())) {
      single->ease = ease;
      return run;
    }
    return std::make_unique<Warped>(std::move(run), duration, ease);
  };
  return bent;
}

Action Action::tagWith(int tag) const {
  Action tagged = *this;
  tagged._tag = tag;
  return tagged;
}

Action Action::atSpeed(float factor) const {
  Action faster = *this;
  faster._make = [make = _make, factor](Node& node) { return std::make_unique<AtSpeed>(make(node), factor); };
  faster._duration = factor > 0 ? _duration / factor : _duration;
  return faster;
}

namespace Ease {
namespace {
constexpr float kBack = 1.70158f;
}
float linear(float t) { return t; }
float inQuad(float t) { return t * t; }
float outQuad(float t) { return t * (2 - t); }
float inOutQuad(float t) { return t < 0.5f ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t); }
float inCubic(float t) { return t * t * t; }
float outCubic(float t) { return 1 - inCubic(1 - t); }
float inOutCubic(float t) { return t < 0.5f ? 4 * t * t * t : 1 - 4 * inCubic(1 - t); }
float inSine(float t) { return 1 - std::cos(t * kPi / 2); }
float outSine(float t) { return std::sin(t * kPi / 2); }
float sine(float t) { return (1 - std::cos(t * kPi)) / 2; }
// The formula gives about 0.001 at 0, so the start is set to exactly 0.
float inExpo(float t) { return t <= 0 ? 0 : std::exp2(10 * (t - 1)); }
float outExpo(float t) { return 1 - inExpo(1 - t); }
float inBack(float t) { return t * t * ((kBack + 1) * t - kBack); }
float outBack(float t) { return 1 - inBack(1 - t); }
float inOutBack(float t) { return t < 0.5f ? inBack(2 * t) / 2 : 1 - inBack(2 - 2 * t) / 2; }
float outElastic(float t) {
  if (t <= 0 || t >= 1) return t;
  // A wave with a period of 0.3 that fades out around 1. The shift of 0.075, a quarter of the
  // period, makes it begin at 0.
  return std::exp2(-10 * t) * std::sin((t - 0.075f) * 2 * kPi / 0.3f) + 1;
}
float inBounce(float t) { return 1 - outBounce(1 - t); }
float outBounce(float t) {
  constexpr float kSteep = 7.5625f, kPart = 1 / 2.75f;
  if (t < kPart) return kSteep * t * t;
  // The curve consists of parabolas that meet at 1. `top` is the middle of an arc and `floor` the
  // value there: between about 0.364 and 0.727 the curve sinks from 1 to 0.75 and comes back.
  const float top = t < 2 * kPart ? 1.5f * kPart : t < 2.5f * kPart ? 2.25f * kPart : 2.625f * kPart;
  const float floor = t < 2 * kPart ? 0.75f : t < 2.5f * kPart ? 0.9375f : 0.984375f;
  return kSteep * (t - top) * (t - top) + floor;
}
}  // namespace Ease

// --- order

Action sequence(std::vector<Action> actions) {
  float seconds = 0;
  for (const Action& action : actions) seconds += action.duration();
  return Action([actions = std::move(actions)](Node&) { return std::make_unique<Sequence>(actions); }, seconds);
}

Action together(std::vector<Action> actions) {
  float seconds = 0;
  for (const Action& action : actions) seconds = std::max(seconds, action.duration());
  return Action(
      [actions = std::move(actions)](Node& node) {
        auto all = std::make_unique<Together>();
        // All runs begin before the first is stepped, so each movement reads the node as it was
        // before the others moved it.
        for (const Action& action : actions) all->runs.push_back(action.start(node));
        return all;
      },
      seconds);
}

Action repeat(Action action, int times) {
  // Repeat takes a negative count as endless, so none may get through here.
  times = std::max(times, 0);
  const float seconds = action.duration() * static_cast<float>(times);
  return Action([action = std::move(action), times](Node&) { return std::make_unique<Repeat>(action, times); },
                seconds);
}

Action repeatForever(Action action) {
  // An endless action has no length to add up. With a duration of 0, eased() passes its time on
  // unbent.
  return Action([action = std::move(action)](Node&) { return std::make_unique<Repeat>(action, -1); }, 0);
}

Action delay(float seconds) {
  return tween(seconds, [](Node&) { return [](Node&, float) {}; });
}

Action callWithNode(std::function<void(Node&)> callback) {
  return Action([callback = std::move(callback)](Node&) { return std::make_unique<Call>(callback); }, 0);
}

Action call(std::function<void()> callback) {
  return callWithNode([callback = std::move(callback)](Node&) { callback(); });
}

Action callAfter(float seconds, std::function<void()> callback) {
  return sequence({delay(seconds), call(std::move(callback))});
}

Action removeSelf() {
  return callWithNode([](Node& node) { node.remove(); });
}

Action show() {
  return callWithNode([](Node& node) { node.setVisible(true); });
}

Action hide() {
  return callWithNode([](Node& node) { node.setVisible(false); });
}

// --- place

Action moveTo(float seconds, Vec2 position) {
  // This sets the position outright, so what a moveBy adds in the meantime is lost at the next
  // step.
  return tween(seconds, [position](Node& node) {
    return
        [from = node.position(), position](Node& moved, float share) { moved.setPosition(mix(from, position, share)); };
  });
}

// Movements by a distance add up, so that a node may fly and shake at once.
Action moveBy(float seconds, Vec2 distance) {
  return tween(seconds, [distance](Node&) {
    // `done` is the share already covered: for a distance of 100, shares of 0.2 and then 0.5 add
    // 20 and then 30.
    return [distance, done = 0.0f](Node& moved, float share) mutable {
      moved.setPosition(moved.position() + distance * (share - done));
      done = share;
    };
  });
}

Action jumpBy(float seconds, Vec2 distance, float height, int jumps) {
  return tween(seconds, [=](Node&) {
    return [=, done = Vec2{}](Node& moved, float share) mutable {
      // Each jump is a parabola, 0 at its ends and `height` in the middle: with 2 jumps, share
      // 0.25 is the top of the first. The clamp keeps an overshooting curve from starting another
      // jump, while the distance may still overshoot.
      const float turn = std::clamp(share, 0.0f, 1.0f) * static_cast<float>(jumps);
      const float part = std::fmod(turn, 1.0f);
      const Vec2 now = distance * share + Vec2{0, height * 4 * part * (1 - part)};
      moved.setPosition(moved.position() + now - done);
      done = now;
    };
  });
}

// The distance depends on where the node is when the action starts, so the jump is only made then.
Action jumpTo(float seconds, Vec2 position, float height, int jumps) {
  return Action([=](Node& node) { return jumpBy(seconds, position - node.position(), height, jumps).start(node); },
                seconds);
}

Action bezierTo(float seconds, Vec2 control1, Vec2 control2, Vec2 end) {
  return tween(seconds, [=](Node& node) {
    return [=, from = node.position()](Node& moved, float t) {
      const float s = 1 - t;
      moved.setPosition(from * (s * s * s) + control1 * (3 * s * s * t) + control2 * (3 * s * t * t) +
                        end * (t * t * t));
    };
  });
}

Action scaleTo(float seconds, Vec2 scale) {
  return tween(seconds, [scale](Node& node) {
    return [from = node.scale(), scale](Node& scaled, float share) { scaled.setScale(mix(from, scale, share)); };
  });
}

Action scaleTo(float seconds, float scale) { return scaleTo(seconds, Vec2{scale, scale}); }

Action scaleBy(float seconds, float factor) {
  return Action([=](Node& node) { return scaleTo(seconds, node.scale() * factor).start(node); }, seconds);
}

Action rotateTo(float seconds, float degrees) {
  return tween(seconds, [degrees](Node& node) {
    return
        [from = node.rotation(), degrees](Node& turned, float share) { turned.setRotation(mix(from, degrees, share)); };
  });
}

Action rotateBy(float seconds, float degrees) {
  return tween(seconds, [degrees](Node&) {
    return [degrees, done = 0.0f](Node& turned, float share) mutable {
      turned.setRotation(turned.rotation() + degrees * (share - done));
      done = share;
    };
  });
}

// --- looks

Action fadeTo(float seconds, float opacity) {
  return tween(seconds, [opacity](Node& node) {
    return [from = node.opacity(), opacity](Node& faded, float share) { faded.setOpacity(mix(from, opacity, share)); };
  });
}

Action fadeIn(float seconds) { return fadeTo(seconds, 255); }

Action fadeOut(float seconds) { return fadeTo(seconds, 0); }

Action blink(float seconds, int times) {
  return tween(seconds, [times](Node& node) {
    // Each turn hides the node for its first half and shows it for the second: with 2 times it is
    // hidden up to share 0.25 and again from 0.5 to 0.75. A node that was hidden before ends
    // hidden.
    return [times, before = node.visible()](Node& blinking, float share) {
      const float turn = share * static_cast<float>(times);
      blinking.setVisible(share >= 1 ? before : std::fmod(turn, 1.0f) >= 0.5f);
    };
  });
}

Action tintTo(float seconds, Color color) {
  return tween(seconds, [color](Node& node) {
    return [from = node.color(), color](Node& tinted, float share) { tinted.setColor(from.mixed(color, share)); };
  });
}

Action brightnessTo(float seconds, float offset) {
  return tween(seconds, [offset](Node& node) {
    return [from = node.brightness(), offset](Node& lit, float share) { lit.setBrightness(mix(from, offset, share)); };
  });
}

Action cascadeFadeTo(float seconds, float alpha) {
  return tween(seconds, [alpha](Node& node) {
    return [from = node.colorTransform().mults.w, alpha](Node& faded, float share) {
      // The transform is read anew in each step, so that changes to its other parts are kept.
      ColorTransform transform = faded.colorTransform();
      transform.mults.w = mix(from, alpha, share);
      faded.setColorTransform(transform);
    };
  });
}

// --- the game's own

Action rock(float frequency, float strength) {
  constexpr float kSeconds = 0.4f;
  return tween(kSeconds, [=](Node&) {
    return [=, done = 0.0f](Node& shaken, float share) mutable {
      // `frequency` counts the swings of the whole movement, not those of a second. With a
      // frequency of 2 and a strength of 10, share 0.125 is 8.75 to the side. Ending on 0 takes
      // back the last offset.
      const float now = share >= 1 ? 0 : strength * (1 - share) * std::sin(share * frequency * 2 * kPi);
      shaken.setPosition(shaken.position() + Vec2{now - done, 0});
      done = now;
    };
  });
}

Action swell(float seconds) {
  return tween(seconds, [](Node& node) {
    return [from = node.scale()](Node& scaled, float share) {
      // The scale peaks at 1.05 times its first value halfway. The end restores that value itself,
      // since the sine of a float kPi isn't exactly 0.
      scaled.setScale(share >= 1 ? from : from * (1 + 0.05f * std::sin(share * kPi)));
    };
  });
}

Action pulse(float seconds) {
  return tween(seconds, [](Node& node) {
    return [from = node.opacity()](Node& faded, float share) {
      faded.setOpacity(share >= 1 ? from : from * (1 - 0.67f * std::sin(share * kPi)));
    };
  });
}

Action scrollNumber(float seconds, double from, double to, std::function<void(Node&, double number)> refresh) {
  return tween(seconds, [=, refresh = std::move(refresh)](Node&) {
    // `shown` begins empty, so the first step calls `refresh` in any case; later steps do so only
    // when the number has changed.
    return [=, shown = std::optional<double>()](Node& node, float share) mutable {
      const double number = share >= 1 ? to : floorFixed(from + (to - from) * static_cast<double>(share));
      if (shown == number) return;
      shown = number;
      refresh(node, number);
    };
  });
}

Action progress(float seconds, std::function<void(Node&, float share)> callback) {
  // The callback gets the share after any curve has bent it, so it can lie outside 0 to 1.
  return tween(seconds, [callback = std::move(callback)](Node&) { return callback; });
}

}  // namespace qel
