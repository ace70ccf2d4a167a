/*
 * Keeps a text laid out and the node's size in step with it. Each setter that affects the layout
 * returns early when nothing changes; otherwise it stores the value and calls layOut(), which lays
 * the text out, shrinks it to fit and ends in setSize(). Drawing and the caret methods share
 * textOrigin(), so what is seen and what is touched agree.
 */
#include "engine/widgets/Label.h"

#include <algorithm>

#include "engine/Fonts.h"
#include "engine/TextLayout.h"

namespace qel {

Label::Label(std::string_view text, TextStyle style) : _text(text), _style(style) { layOut(); }

Label::~Label() = default;

void Label::setText(std::string_view text) {
  if (text == _text) return;
  _text = text;
  layOut();
}

void Label::setStyle(const TextStyle& style) {
  if (style == _style) return;
  _style = style;
  layOut();
}

void Label::setWrapWidth(float width) {
  if (width == _wrapWidth) return;
  _wrapWidth = width;
  layOut();
}

void Label::setFit(Size size) {
  if (size == _fit) return;
  _fit = size;
  layOut();
}

void Label::setAlign(Align align) {
  if (align == _align) return;
  _align = align;
  layOut();
}

Node& Label::setSize(Size size) {
  // The wish is kept apart from the node's size, so that a side of 0 can follow the text again
  // after the next change. Each side is decided by itself.
  _box = size;
  return Node::setSize(
      {size.width > 0 ? size.width : _layout->size().width, size.height > 0 ? size.height : _layout->size().height});
}

void Label::layOut() {
  TextStyle style = _style;
  const auto build = [&] {
    // With the same text and letters only the lines are arranged anew. The comparison uses the
    // size being tried, not the one in _style, so a label that was shrunk before is first built
    // again at full size.
    if (_layout && _layout->spans()[0].text == _text && _layout->spans()[0].style == style)
      return _layout->arrange({_wrapWidth, _align});
    _layout = std::make_unique<TextLayout>(std::vector<TextSpan>{{_text, style, {}, {}}},
                                           TextLayout::Options{_wrapWidth, _align});
  };
  build();
  const auto excess = [&] {
    const Size size = _layout->size();
    // The worse of the two ratios counts, and a side of 0 sets no limit: a text of 150 by 20 in a
    // fit of 100 by 40 gives 1.5.
    return std::max(_fit.width > 0 ? size.width / _fit.width : 0, _fit.height > 0 ? size.height / _fit.height : 0);
  };
  // Smaller letters can't be read, so a text that is too long even then sticks out.
  constexpr float kLeast = 6;
  // The small tolerance keeps rounding from causing another round. Without wrapping, size 30 with
  // an excess of 1.5 goes straight to 20; with wrapping it goes to 28.5 and is measured again.
  for (float over = excess(); over > 1.001f && style.size > kLeast; over = excess()) {
    // Wrapped lines grow shorter in both directions at once, so they get there by small steps.
    style.size = std::max(kLeast, _wrapWidth > 0 ? style.size * 0.95f : style.size / over);
    // Spacing and outline are taken from the original style each time, so they keep their
    // proportion to the letters.
    style.letterSpacing = _style.letterSpacing * style.size / _style.size;
    style.outlineWidth = _style.outlineWidth * style.size / _style.size;
    build();
  }
  // Passes the wished box, not the present size, which would freeze the measure of the former
  // text.
  setSize(_box);
}

Size Label::textSize() const { return _layout->size(); }

float Label::lineHeight() const {
  const Fonts::Measures measures = Fonts::measures(_style.font);
  return (measures.ascent + measures.descent) * _style.size;
}

int Label::characters() const { return _layout->characters(); }

Vec2 Label::textOrigin() const {
  const Size text = _layout->size();
  const float room = size().width - text.width;
  // In a box 100 wide, a text of 60 begins at 0, 20 or 40. If the text is wider than the box, the
  // room is negative and a centred text sticks out evenly on both sides.
  return {_align == Align::Left ? 0 : _align == Align::Right ? room : room / 2, (size().height - text.height) / 2};
}

Vec2 Label::caret(int character) const { return _layout->caret(character) + textOrigin(); }

int Label::characterAt(Vec2 point) const { return _layout->characterAt(point - textOrigin()); }

void Label::draw(Renderer& renderer, const Transform& world, const Look& look) {
  if (_text.empty()) return;
  const Vec2 origin = textOrigin();
  _layout->draw(renderer, world * Transform{1, 0, 0, 1, origin.x, origin.y}, look, _visibleCharacters);
}

std::unique_ptr<Node> Label::clone() const {
  auto copy = std::make_unique<Label>(_text, _style);
  copy->_wrapWidth = _wrapWidth;
  copy->_fit = _fit;
  copy->_box = _box;
  copy->_align = _align;
  copy->_visibleCharacters = _visibleCharacters;
  // The fields above were set without their setters, so one layout here takes them all in.
  copy->layOut();
  copyTo(*copy);
  return copy;
}

}  // namespace qel
