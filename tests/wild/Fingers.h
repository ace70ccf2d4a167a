#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "app/Monkey.h"
#include "common/OneOf.h"
#include "common/Random.h"
#include "engine/Stage.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Slider.h"

namespace qel {

/// Three fingers that tap, rest, slip and throw lists at the same time, mostly on what reacts.
class Fingers {
 public:
  /// `tell` gets a line for each touch.
  Fingers(GeneralRandom& random, std::function<void(const std::string&)> tell)
      : _random(random), _tell(std::move(tell)) {}

  /// Goes on for a frame, in which each finger does something or rests.
  void play(Stage& stage) {
    for (Finger& finger : _fingers) finger.isDown ? goOn(stage, finger) : beginSometimes(stage, finger);
  }
  /// Takes all fingers off the screen.
  void lift(Stage& stage) {
    for (Finger& finger : _fingers)
      if (finger.isDown) touch(stage, finger, Touch::Phase::Ended, finger.at);
  }

 private:
  struct Finger {
    int id;
    bool isDown = false;
    Vec2 at;
    // The rest of a throw: so many frames, and how far the finger moves in each.
    int throws = 0;
    Vec2 step;
  };

  bool chance(int oneIn) { return _random.random(oneIn) == 1; }
  float between(float least, float most) { return least + (most - least) * static_cast<float>(_random.rand()); }
  Vec2 in(const Rect& area) {
    // Braces keep the two draws in order.
    return {area.x + area.width * between(0.2f, 0.8f), area.y + area.height * between(0.2f, 0.8f)};
  }

  void touch(Stage& stage, Finger& finger, Touch::Phase phase, Vec2 at, const std::string& what = "") {
    static constexpr const char* kPhases[] = {"down", "moves", "up", "canceled"};
    _tell("finger " + std::to_string(finger.id) + " " + kPhases[static_cast<int>(phase)] + " " +
          std::to_string(static_cast<int>(at.x)) + ", " + std::to_string(static_cast<int>(at.y)) + " " + what);
    finger.at = at;
    finger.isDown = phase == Touch::Phase::Began || phase == Touch::Phase::Moved;
    stage.touch({.id = finger.id, .phase = phase, .at = at});
  }

  void beginSometimes(Stage& stage, Finger& finger) {
    if (!chance(8)) return;
    std::vector<Node*> moving;
    collectMoving(stage.root(), moving);
    const std::vector<Node*> things = thingsToTap(stage.root());
    finger.throws = 0;
    if (!moving.empty() && chance(3)) {
      const Node& list = *oneOf(_random, moving);
      finger.throws = 3;
      finger.step = {between(-150, 150), between(-150, 150)};
      touch(stage, finger, Touch::Phase::Began, in(list.worldBounds()), pathOf(list));
    } else if (!things.empty() && !chance(6)) {
      const Node& thing = *oneOf(_random, things);
      touch(stage, finger, Touch::Phase::Began, in(thing.worldBounds()), pathOf(thing));
    } else {
      touch(stage, finger, Touch::Phase::Began, in({0, 0, stage.size().width, stage.size().height}));
    }
  }

  void goOn(Stage& stage, Finger& finger) {
    if (finger.throws > 0) {
      --finger.throws;
      touch(stage, finger, Touch::Phase::Moved, finger.at + finger.step);
    } else if (chance(3)) {
      touch(stage, finger, Touch::Phase::Ended, finger.at);
    } else if (chance(8)) {
      touch(stage, finger, Touch::Phase::Moved, finger.at + Vec2{between(-6, 6), between(-6, 6)});
    } else if (chance(60)) {
      touch(stage, finger, Touch::Phase::Canceled, finger.at);
    }
  }

  /// Everything that a finger moves: lists and sliders.
  static void collectMoving(Node& node, std::vector<Node*>& found) {
    if (!node.visible() || !node.touchable()) return;
    const auto* list = dynamic_cast<const ScrollView*>(&node);
    if ((list && list->range() != Vec2{}) || dynamic_cast<const Slider*>(&node)) found.push_back(&node);
    for (const auto& child : node.children()) collectMoving(*child, found);
  }

  GeneralRandom& _random;
  std::function<void(const std::string&)> _tell;
  std::array<Finger, 3> _fingers{{{1}, {2}, {3}}};
};

}  // namespace qel
