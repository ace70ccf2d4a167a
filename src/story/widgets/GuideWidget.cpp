/*
 * Chooses which parts of the guide layout show, and how the hand lies. The constructor settles
 * between dragging and tapping for good, and updateView changes only the tapping kind.
 */
#include "story/widgets/GuideWidget.h"

#include <algorithm>
#include <array>

namespace qel {

namespace {

constexpr Vec2 kHandPosition{10, -10};
/// How the hand looks for one `arrowPos`.
struct Hand {
  // Degrees
  float turn;
  Vec2 offset;
};
// `arrowPos` counts from 1, so position 1 is the first entry.
constexpr std::array<Hand, 7> kHands{
    {{90, {}}, {-90, {}}, {0, {30, -20}}, {-40, {50, 10}}, {45, {-15, -35}}, {-90, {10, 45}}, {135, {-70, 20}}}};

}  // namespace

GuideWidget::GuideWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _drags(data.style == "drag") {
  view.setTouchable(false);
  child("block").setVisible(false);
  child("circle.ring").setVisible(!_drags);
  child("circle.hand").setVisible(!_drags);
  child("circle.drag").setVisible(_drags);
  if (data.arrowPos) placeHand(*data.arrowPos, {});
}

void GuideWidget::placeHand(int arrowPos, Vec2 offset) {
  // Numbers outside the table take the nearest end: 0 acts as 1, and 9 as 7.
  const Hand& hand = kHands[static_cast<std::size_t>(std::clamp(arrowPos, 1, 7) - 1)];
  // Starts from the fixed position each time, so repeated calls don't add up. Position 3 without
  // an extra offset gives {10 + 30, -10 - 20} = {40, -30}.
  child("circle.hand").setRotation(hand.turn).setPosition(kHandPosition + hand.offset + offset);
}

void GuideWidget::updateView(std::string_view style, int arrowPos, Vec2 offset, std::optional<Shown> shown) {
  if (_drags) return;
  placeHand(arrowPos, offset);
  Node &ring = child("circle.ring"), &hand = child("circle.hand");
  if (style == "big") {
    // The frame takes the place of the ring here, so `hasEffect` decides about the frame.
    child("block").setVisible(!shown || shown->hasEffect);
    ring.setVisible(false);
    hand.setVisible(!shown || shown->hasHand);
  } else if (style == "embattle") {
    ring.setVisible(false);
    hand.setVisible(false);
  } else {
    child("block").setVisible(false);
    if (!shown) return;
    ring.setVisible(shown->hasEffect);
    hand.setVisible(shown->hasHand);
  }
}

void GuideWidget::setFrame(Size size) { child("block").setSize(size); }

}  // namespace qel
