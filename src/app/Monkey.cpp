/*
 * Plays the game with random input, one action at a time, and lets the game run for a moment after
 * each. An action is by preference a tap on a node that reacts, gathered anew from the stage's
 * tree; otherwise it is a key, some text, a drag or a tap at a random point. The choices, points
 * and pauses come from one generator, so one draw more, or in another place, changes what a seed
 * plays from there on.
 */
#include "app/Monkey.h"

#include "app/AutoPlayer.h"
#include "common/Number.h"
#include "common/OneOf.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/Tab.h"
#include "qel/base/Client.h"

namespace qel {

namespace {

// A hidden or untouchable node ends the walk for its whole subtree. A node that reacts is listed
// before its children, which are still searched.
void collectTargets(Node& node, std::vector<Node*>& targets) {
  if (!node.visible() || !node.touchable()) return;
  if (node.hasTouchListeners() || dynamic_cast<Button*>(&node) || dynamic_cast<CheckBox*>(&node) ||
      dynamic_cast<Tab*>(&node) || dynamic_cast<EditBox*>(&node))
    targets.push_back(&node);
  for (const auto& child : node.children()) collectTargets(*child, targets);
}

std::string describe(Vec2 at) { return numberText(at.x) + ", " + numberText(at.y); }

}  // namespace

std::vector<Node*> thingsToTap(Node& root) {
  std::vector<Node*> targets;
  collectTargets(root, targets);
  return targets;
}

void Monkey::play(int taps) {
  for (int i = 0; i < taps; ++i) {
    act();
    // The next action mostly comes while animations still run, and sometimes after they have ended.
    _player.run(_random.random(5) == 1 ? 1.5 : _random.rand() * 0.3);
  }
}

void Monkey::act() {
  Stage& stage = _player.client().stage();
  const std::string view = _player.viewName() + ": ";
  const int action = _random.random(20);
  // Without targets the code goes on below with the same number: a 7 then passes `action <= 18`
  // and becomes a drag.
  if (action <= 14) {
    if (const std::vector<Node*> targets = thingsToTap(stage.root()); !targets.empty()) {
      const Node& target = *oneOf(_random, targets);
      tell(view + "tap " + pathOf(target));
      return _player.tap(target.worldBounds().center());
    }
  }
  // Drawn for the back key and for typing too, which make no use of it.
  const Vec2 at = anywhere();
  if (action == 15) {
    tell(view + "back");
    stage.key(Key::Back);
  } else if (action == 16) {
    tell(view + "type");
    stage.text(_random.random(2) == 1 ? "Ann" : "12");
  } else if (action <= 18) {
    const Vec2 to = anywhere();
    tell(view + "drag from " + describe(at) + " to " + describe(to));
    stage.touch({.phase = Touch::Phase::Began, .at = at});
    // Moves in fifths of the way, with a thirtieth of a second before each: from x 100 to 200 by
    // way of 120, 140, 160 and 180. The last move is already at `to`, where the touch then ends.
    for (int i = 1; i <= 5; ++i) {
      _player.run(1.0 / 30);
      stage.touch({.phase = Touch::Phase::Moved, .at = at + (to - at) * (static_cast<float>(i) / 5)});
    }
    stage.touch({.phase = _random.random(4) == 1 ? Touch::Phase::Canceled : Touch::Phase::Ended, .at = to});
  } else {
    tell(view + "tap at " + describe(at));
    _player.tap(at);
  }
}

Vec2 Monkey::anywhere() {
  const Size screen = _player.client().stage().size();
  const auto x = static_cast<float>(_random.rand());
  const auto y = static_cast<float>(_random.rand());
  return {x * screen.width, y * screen.height};
}

}  // namespace qel
