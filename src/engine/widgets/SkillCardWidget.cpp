/*
 * Paints a card of paper layers, a window with pictures and a cost tag, and animates its turning
 * over. setPayable() stores the wanted side in _payable and starts updates, update() brings the
 * shown side _lit into line halfway through, and drawTree() squeezes the card according to the
 * same _turning. The painting methods read _lit at each draw, but the two labels are child nodes
 * with styles of their own, so showSide() has to recolour them whenever _lit or _raised changes.
 */
#include "engine/widgets/SkillCardWidget.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/widgets/DimLooks.h"

namespace qel {
namespace {

// Seconds for a whole turn; the sides change after half of it, at 0.1.
constexpr float kTurnTime = 0.2f;

}  // namespace

SkillCardWidget::SkillCardWidget(Size size) {
  // The labels must exist before setSize() and showSide() below, which place and colour them.
  // clone() finds them again by the names given here.
  _costLabel = &makePart<Label>("1", Skin::text("number 18", Surface::Lit));
  _costLabel->setName("cost");
  _title = &makePart<Label>("", Skin::text("18", Surface::Lit));
  _title->setName("title");
  _title->setAlign(Align::Center);
  setSize(size);
  showSide(true);
}

void SkillCardWidget::setCost(int cost) {
  // Only the stored cost is limited, because it picks the colours. A cost of 5 is painted like 3,
  // while the label still says 5.
  _cost = std::clamp(cost, 1, 3);
  _costLabel->setText(std::to_string(cost));
}

void SkillCardWidget::setRaised(bool raised) {
  if (raised == _raised) return;
  _raised = raised;
  showSide(_lit);
}

void SkillCardWidget::setTitle(std::string_view title) {
  _title->setText(title);
  placeTexts();
}

void SkillCardWidget::setPayable(bool payable) {
  if (payable == _payable) return;
  _payable = payable;
  // Nobody sees the card turn, so it shows the other side at once.
  if (!stage() || !visible()) return showSide(payable);
  // Each change starts a full turn, even in the middle of another one. If the card becomes payable
  // again before the half, _lit already matches and the side stays.
  _turning = 0;
  needUpdates(true);
}

void SkillCardWidget::showSide(bool lit) {
  _lit = lit;
  const Color ink = lit ? Color::hex(0x2E1840) : Color::hex(0x8F8ABB);
  for (Label* label : {_costLabel, _title}) {
    TextStyle style = label->style();
    // A raised cost stands on a red tag on both sides of the card, so its ink doesn't depend on
    // the side.
    style.color = _raised && label == _costLabel ? Color::hex(0xFFF8EE) : ink;
    label->setStyle(style);
  }
}

Node& SkillCardWidget::setSize(Size size) {
  Node::setSize(size);
  placeTexts();
  return *this;
}

void SkillCardWidget::placeTexts() {
  // setSize() can run while there are no labels yet, as on a card made for clone(). The title is
  // made last, so its presence implies the cost label.
  if (!_title) return;
  _title->setFit({size().width - 6, 24});
  _title->setPosition({size().width / 2, 18});
  _costLabel->setPosition({6, size().height - 5});
}

void SkillCardWidget::update(float seconds) {
  _turning = std::min(1.0f, _turning + seconds / kTurnTime);
  // At 0.5 the card has no width, so the change of colours can't be seen. The comparison with _lit
  // makes it happen once per turn.
  if (_turning >= 0.5f && _lit != _payable) showSide(_payable);
  if (_turning >= 1) needUpdates(false);
}

void SkillCardWidget::drawTree(Renderer& renderer, const Transform& world, const Look& look) {
  // The width goes from 1 through 0 and back to 1: at 0.25 it is about 0.71, at 0.5 it is 0. A
  // resting card skips the cosine and uses `world` unchanged.
  const float width = _turning >= 1 ? 1 : std::abs(std::cos(_turning * std::numbers::pi_v<float>));
  const float middle = size().width / 2;
  // The shift keeps the middle in place. With a middle of 24.5 and a width of 0.5 it is 12.25, and
  // 24.5 * 0.5 + 12.25 is 24.5 again.
  Node::drawTree(renderer, width == 1 ? world : world * Transform{width, 0, 0, 1, middle - middle * width, 0}, look);
}

void SkillCardWidget::draw(Renderer& renderer, const Transform& world, const Look& look) {
  PaperBrush brush(renderer, world, look, static_cast<std::uint32_t>(_cost));
  brush.setWobble(0.8f);
  // A title needs a strip of 34 at the foot. A card of 49 by 76 then has a window 37 high, without
  // a title one of 67.
  const float foot = _title->text().empty() ? 4 : 34;
  const Rect window{4, foot, size().width - 8, size().height - foot - 5};
  drawPaper(brush, window);
  if (_pattern) drawPattern(renderer, world, look, window);
  if (_picture) {
    const float side = std::min(window.width * 0.8f, window.height * 0.7f);
    renderer.picture(_picture, {window.center().x - side / 2, window.center().y - side / 2, side, side}, world,
                     _lit ? look : dimDisabled(look));
  }
  drawTag(brush);
}

void SkillCardWidget::drawPaper(PaperBrush& brush, const Rect& window) const {
  const Size whole = size();
  const Rect card{0, 0, whole.width, whole.height};
  // The dark side has neither shadow nor glow. On both sides the first full-size fill lies a
  // little higher than the card and shows above it as a thin edge.
  if (!_lit) {
    brush.fill({0, 1.2f, whole.width, whole.height}, 9, Color::hex(0x5C588E));
    brush.fill(card, 9, Color::hex(0x3A3676), Color::hex(0x2A2660));
    return brush.fill(window, 6, Color::hex(0x201B54), Color::hex(0x1A1648));
  }
  const Skin::PaperTones tones = Skin::quality(_cost == 1 ? 2 : _cost == 2 ? 4 : 5);
  brush.blur({0, -3, whole.width, whole.height}, 9, 6, Color::hex(0x070318, 130));
  brush.fill({0, 1.3f, whole.width, whole.height}, 9, Color::hex(0xFFFFFF));
  brush.fill(card, 9, Color::hex(0xFFF6DF), Color::hex(0xF6D9A4));
  brush.fill(window, 6, tones.top.mixed(tones.bottom, 0.25f), tones.bottom);
  brush.glow({window.center().x, window.center().y}, window.width * 0.62f, Color::hex(0xFFF6DF, 95));
}

void SkillCardWidget::drawPattern(Renderer& renderer, const Transform& world, const Look& look,
                                  const Rect& window) const {
  // Centres of the pictures, as shares of the window. Some reach over its border: in a window 41
  // wide, the one at 0.16 begins at 6.56 - 7.38 = -0.82, hence the clip.
  constexpr Vec2 kPlaces[] = {{0.2f, 0.86f}, {0.82f, 0.7f}, {0.16f, 0.2f}, {0.78f, 0.12f}};
  Look faint = _lit ? look : dimDisabled(look);
  faint.colors = faint.colors * ColorTransform{{1, 1, 1, _lit ? 0.75f : 0.35f}, {}};
  const float side = window.width * 0.36f;
  renderer.pushClip(window, world);
  for (const Vec2 place : kPlaces)
    renderer.picture(
        _pattern,
        {window.x + place.x * window.width - side / 2, window.y + place.y * window.height - side / 2, side, side},
        world, faint);
  renderer.popClip();
}

/// Draws the small paper on which the cost stands.
void SkillCardWidget::drawTag(PaperBrush& brush) const {
  // Its middle is at 6 and height - 5, just where placeTexts() puts the cost; change both
  // together. It sticks out of the card by 5 at the left and 7 at the top.
  const Rect tag{-5, size().height - 17, 22, 24};
  brush.fill({tag.x, tag.y - 2, tag.width, tag.height}, 7, Color::hex(0x0D0626, 90));
  brush.fill({tag.x, tag.y + 1.2f, tag.width, tag.height}, 7, _lit ? Color::hex(0xFFF0C8) : Color::hex(0x7D72C0));
  if (_raised)
    brush.fill(tag, 7, Color::hex(0xF5694F), Color::hex(0xB8324E));
  else if (_lit)
    brush.fill(tag, 7, Color::hex(0xFFD268), Color::hex(0xE9A23C));
  else
    brush.fill(tag, 7, Color::hex(0x4A4590), Color::hex(0x3A3676));
}

std::unique_ptr<Node> SkillCardWidget::clone() const {
  std::unique_ptr<SkillCardWidget> copy(new SkillCardWidget(ForClone{}));
  copyTo(*copy);
  copy->_costLabel = &copy->child<Label>("cost");
  copy->_title = &copy->child<Label>("title");
  copy->_picture = _picture;
  copy->_pattern = _pattern;
  copy->_raised = _raised;
  copy->_cost = _cost;
  // A copy never starts in mid-turn: its _turning stays 1 and it shows the final side. The copied
  // labels may still have the ink of the old side, which the next line corrects.
  copy->_payable = copy->_lit = _payable;
  if (_lit != _payable) copy->showSide(_payable);
  return copy;
}

}  // namespace qel
