/*
 * Animates picked up goods as short-lived sprites on the screen node. Both functions convert the
 * counter's place to the screen's coordinates, start a burst and give each piece a sequence that
 * ends by removing it. Nothing is kept between calls.
 */
#include "qel/gameplay/common/grid/GoodsFlight.h"

#include <algorithm>
#include <memory>

#include "common/Random.h"
#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/widgets/Burst.h"
#include "engine/widgets/Sprite.h"

namespace qel {
namespace {

constexpr int kAboveAll = 900;

Vec2 middleOf(const Node& screen, const Node& node) { return screen.fromWorld(node.worldBounds().center()); }

// The piece starts out invisible, so that pieces whose turn comes later don't show at the start.
Node& addPiece(Node& screen, Vec2 at, const std::string& picture, float size) {
  Node& piece = screen.add(std::make_unique<Sprite>(Pictures::icon(picture, size)), kAboveAll);
  return piece.setTouchable(false).setPosition(at).setOpacity(0);
}

void burst(Node& screen, Vec2 at) {
  Node& star = screen.add(std::make_unique<Burst>(false), kAboveAll - 1);
  star.setTouchable(false).setPosition(at).setScale(0.2f);
  star.run(sequence({scaleTo(0.12f, 0.55f).eased(Ease::outBack), fadeOut(0.25f), removeSelf()}));
}

Action lightUp(Node& counter) {
  return call(counter.bind([&counter] { counter.run(sequence({brightnessTo(0.04f, 90), brightnessTo(0.12f, 0)})); }));
}

}  // namespace

void flyToCounter(Node& screen, Vec2 from, const std::string& picture, Node* counter, bool many) {
  constexpr int kPieces = 7;
  constexpr float kSize = 44;
  const Vec2 to = counter ? middleOf(screen, *counter) : from + Vec2{0, 90};
  if (many) burst(screen, from);
  // The pieces start 0.08 seconds apart: the seventh waits 0.48 seconds and lands after about
  // 0.99.
  for (int i = 0; i < (many ? kPieces : 1); ++i) {
    const Action arrives = counter ? lightUp(*counter) : delay(0);
    addPiece(screen, from, picture, kSize)
        .run(sequence({delay(0.08f * static_cast<float>(i)), fadeIn(0.01f), moveTo(0.5f, to).eased(Ease::inSine),
                       arrives, removeSelf()}));
  }
}

void flyCoinsToCounter(Node& screen, Vec2 from, Node& counter, GeneralRandom& random) {
  constexpr int kCoins = 36, kAside = 100;
  constexpr float kSize = 30, kNextGroup = 0.2f;
  const Vec2 to = middleOf(screen, counter);
  burst(screen, from);
  float starts = 0;
  // Coin 0 flies alone. Then each group of 4 to 7 coins starts 0.2 seconds after the one before; a
  // drawn 4 covers coins 1 to 4, and coin 5 draws again.
  for (int coin = 0, group = 1; coin < kCoins; ++coin) {
    if (--group == 0) {
      group = coin == 0 ? 1 : random.random(4, 7);
      starts += coin == 0 ? 0 : kNextGroup;
    }
    const Vec2 aside = from + Vec2{static_cast<float>(random.random(-kAside, kAside)), 0};
    // Later coins fly faster: coin 0 takes 2.2 seconds, coin 10 takes 0.2, and from coin 11 on the
    // lower limit of 0.1 holds.
    const float flies = std::max(2.2f - 0.2f * static_cast<float>(coin), 0.1f);
    Node& piece = addPiece(screen, from, "IR_Gold", kSize);
    // The spin has no end of its own and runs beside the flight, whose removeSelf() finishes both.
    piece.run(repeatForever(sequence({scaleTo(0.3f, Vec2{0, 1}), scaleTo(0.3f, Vec2{1, 1})})));
    piece.run(sequence({delay(starts), fadeIn(0), bezierTo(flies, aside, aside, to), lightUp(counter), removeSelf()}));
  }
}

}  // namespace qel
