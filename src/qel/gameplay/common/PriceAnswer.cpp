#include "qel/gameplay/common/PriceAnswer.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>
#include <vector>

#include "engine/Action.h"
#include "engine/Stage.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Shade.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Sprite.h"

namespace qel {
namespace {

// Pixels around a button where a tap still means the button.
constexpr float kThumb = 10;
// The width of the beak at the edge of "Yes".
constexpr float kBreadth = 30;
// Pixels on both sides of "Yes". A text that is nearer is read in one line with it.
constexpr float kSpace = 40;

/// Whether the player reads a node: texts, and small pictures that explain the text beside them. Larger pictures are
/// decoration.
bool isRead(const Node& node) {
  constexpr float kSign = 90;
  return !node.shownText().empty() || (dynamic_cast<const Sprite*>(&node) && node.size().height <= kSign);
}

/// Collects what "Yes" should not hide: what the player reads, and what takes taps, with some room around it. `window`
/// is the visible part, because rows may lie partly outside their list.
void collect(const Node& node, const Node& button, Rect window, std::vector<Rect>& things) {
  if (!node.visible() || &node == &button) return;
  // Nothing behind a popup can be read or tapped.
  if (dynamic_cast<const Shade*>(&node)) return things.clear();
  const Rect area = node.worldBounds().overlap(window);
  if (dynamic_cast<const ScrollView*>(&node)) window = area;
  const bool takesTaps = node.touchable() && (node.hasTouchListeners() || dynamic_cast<const EditBox*>(&node) ||
                                              dynamic_cast<const Slider*>(&node));
  if ((takesTaps || isRead(node)) && !button.standsIn(node)) things.push_back(takesTaps ? area.grown(kThumb) : area);
  for (const auto& child : node.children()) collect(*child, button, window, things);
}

}  // namespace

PriceAnswer::PriceAnswer(std::string_view text, Picture coin) : Button(text, Style::Main) {
  setCostly(true);
  const float beside = coin.size.width + 8;
  setPicture(std::move(coin));
  setSize({std::max(100.0f, std::ceil(caption().textSize().width + beside) + 36), 60});
}

void PriceAnswer::placeBeside(const Node& button, const Node& around) {
  constexpr float kStep = 6;
  // How bad a pixel of distance is, compared with a square pixel that is hidden.
  constexpr float kFar = 4;
  // The distance to the middle of the button counts less than the distance to its edge, so a place beside a wide button
  // is better than one far above its middle.
  constexpr float kAside = 0.4f;
  const Rect question = button.worldBounds(), screen = button.stage()->safeArea().grown(-kThumb);
  _reach = question.grown(Stage::kTapMiss);
  // The room left of the question. "Yes" should not stand there, because one would read "Yes really 60 Prisms?".
  constexpr float kLine = 20;
  const Rect before{screen.x, question.center().y - kLine / 2, question.x - screen.x, kLine};
  std::vector<Rect> things;
  collect(around, button, screen, things);
  float least = std::numeric_limits<float>::max();
  // "Yes" is tried at places that are kStep apart. The first one is chosen so that one of them is directly to the right
  // of the question.
  const float first = std::fmod(_reach.right() - screen.x, kStep);
  for (float x = screen.x + first; x + size().width <= screen.right(); x += kStep)
    for (float y = screen.y; y + size().height <= screen.top(); y += kStep) {
      const Rect place{x, y, size().width, size().height};
      if (place.meets(_reach)) continue;
      const Vec2 tip{std::clamp(place.center().x, question.x, question.right()),
                     std::clamp(place.center().y, question.y, question.top())};
      // How bad a place is: far from the question, or left of it.
      float harm = kFar * (kAside * (place.center() - question.center()).length() + (place.center() - tip).length()) +
                   place.overlap(before).squarePixels();
      // Most places are worse by their distance alone, so the rest needn't be worked out.
      if (harm >= least) continue;
      const Vec2 root{std::clamp(tip.x, place.x, place.right()), std::clamp(tip.y, place.y, place.top())};
      const Rect beak =
          Rect{std::min(tip.x, root.x), std::min(tip.y, root.y), std::abs(tip.x - root.x), std::abs(tip.y - root.y)}
              .grown(kBreadth / 2);
      const Rect line{place.x - kSpace, place.y, place.width + 2 * kSpace, place.height};
      for (const Rect& thing : things) harm += line.overlap(thing).squarePixels() + beak.overlap(thing).squarePixels();
      if (harm >= least) continue;
      least = harm;
      setPosition(place.center());
      _tip = tip;
    }
}

void PriceAnswer::hop() {
  if (hasActions()) return;
  setScale(0.8f).run(scaleTo(0.25f, 1).eased(Ease::outBack));
  run(jumpBy(0.35f, {0, 0}, 14, 1));
}

bool PriceAnswer::hits(Vec2 point) const {
  return Rect{0, 0, size().width, size().height}.grown(kThumb).contains(point) && !_reach.contains(toWorld(point));
}

void PriceAnswer::draw(Renderer& renderer, const Transform& world, const Look& look) {
  const Vec2 tip = transform().inverse()(_tip);
  constexpr float kCorner = 20, kInside = 10, kClear = 4;
  const Vec2 root{std::clamp(tip.x, kCorner, size().width - kCorner),
                  std::clamp(tip.y, kCorner, size().height - kCorner)};
  const Vec2 way = tip - root;
  const float length = way.length();
  const Vec2 ahead = way * (1 / std::max(length, 1.0f));
  // Turned so that up is the direction to the button.
  const Transform turned = world * Transform{ahead.y, -ahead.x, ahead.x, ahead.y, root.x, root.y};
  PaperBrush brush(renderer, turned, look);
  brush.setWobble(0);
  brush.setSlant(kBreadth / 2 - 1);
  const Rect beak{-kBreadth / 2, kInside, kBreadth, length - kInside - kClear};
  brush.blur(beak, 2, 5, Color::hex(0x070318, 128));
  brush.fill(beak, 2, Color::hex(0xFFC95C), Color::hex(0xFFB136));
  Button::draw(renderer, world, look);
}

}  // namespace qel
