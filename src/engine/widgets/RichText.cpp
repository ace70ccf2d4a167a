/*
 * Keeps a layout in step with the markup: new text builds it anew, while a new width or alignment
 * only rearranges it. Each of these changes ends in setSize(), which fills the sides that the box
 * leaves open from the layout. Drawing and link tests share textOrigin(), so that a tap meets the
 * link where it is drawn.
 */
#include "engine/widgets/RichText.h"

#include "engine/Markup.h"
#include "engine/Stage.h"
#include "engine/TextLayout.h"
#include "engine/widgets/Label.h"

namespace qel {

RichText::RichText(std::string_view markup, TextStyle style) : _markup(markup), _style(style) { layOut(); }

RichText::~RichText() = default;

void RichText::setText(std::string_view markup) {
  if (markup == _markup) return;
  _markup = markup;
  layOut();
}

std::string RichText::shownText() const {
  std::string shown;
  for (const TextSpan& span : readMarkup(_markup, _style)) shown += span.text;
  return shown;
}

void RichText::setWrapWidth(float width) {
  if (width == _wrapWidth) return;
  _wrapWidth = width;
  _layout->arrange({_wrapWidth, _align});
  setSize(_box);
}

void RichText::setAlign(Align align) {
  if (align == _align) return;
  _align = align;
  _layout->arrange({_wrapWidth, _align});
  setSize(_box);
}

Node& RichText::setSize(Size size) {
  // Remembers the request, not the result. A box of {300, 0} is 300 x 40 around a text 40 high and
  // grows to 80 with it; storing the 40 would freeze the height.
  _box = size;
  return Node::setSize(
      {size.width > 0 ? size.width : _layout->size().width, size.height > 0 ? size.height : _layout->size().height});
}

void RichText::layOut() {
  _layout = std::make_unique<TextLayout>(readMarkup(_markup, _style), TextLayout::Options{_wrapWidth, _align});
  setSize(_box);
}

Size RichText::textSize() const { return _layout->size(); }

int RichText::characters() const { return _layout->characters(); }

Vec2 RichText::textOrigin() const {
  const Size text = _layout->size();
  const float room = size().width - text.width;
  // y runs upwards, so a text 40 high in a box of 100 starts at 60 to touch the top.
  return {_align == Align::Left ? 0 : _align == Align::Right ? room : room / 2, size().height - text.height};
}

bool RichText::hits(Vec2 point) const {
  return _linkTapped.hasListeners() && !_layout->linkAt(point - textOrigin()).empty();
}

bool RichText::onTouch(const Touch& touch) {
  const std::string link = _layout->linkAt(fromWorld(touch.at) - textOrigin());
  // A finger that slid off the link, or onto another one, taps nothing.
  const bool stays = link == _layout->linkAt(fromWorld(touch.start) - textOrigin());
  if (touch.phase == Touch::Phase::Ended && stays && !link.empty()) _linkTapped(link);
  return true;
}

void RichText::draw(Renderer& renderer, const Transform& world, const Look& look) {
  const Vec2 origin = textOrigin();
  _layout->draw(renderer, world * Transform{1, 0, 0, 1, origin.x, origin.y}, look, _visibleCharacters);
}

std::unique_ptr<Node> RichText::clone() const {
  auto copy = std::make_unique<RichText>(_markup, _style);
  copy->_wrapWidth = _wrapWidth;
  copy->_align = _align;
  copy->_box = _box;
  copy->_visibleCharacters = _visibleCharacters;
  // The constructor laid the text out with default width and alignment, so this must follow the
  // fields above.
  copy->layOut();
  copyTo(*copy);
  return copy;
}

Action typeWriter(float interval, int count) {
  return Action(
      [=](Node& node) {
        auto* rich = dynamic_cast<RichText*>(&node);
        auto* label = dynamic_cast<Label*>(&node);
        // Counted when the action starts, so it fits the text that the node has then. Other kinds
        // of node count 0.
        const int all = count >= 0 ? count : rich ? rich->characters() : label ? label->characters() : 0;
        const auto show = [rich, label](int characters) {
          if (rich) rich->setVisibleCharacters(characters);
          if (label) label->setVisibleCharacters(characters);
        };
        show(0);
        return progress(
                   interval * static_cast<float>(all),
                   [show, all, count](Node&, float share) {
                     // The small addition keeps a product such as 2.9999 from being cut to 2.
                     // Ending on -1 instead of the count lets a longer text set later show in
                     // full.
                     show(share >= 1 && count < 0 ? -1 : static_cast<int>(share * static_cast<float>(all) + 1e-3f));
                   })
            .start(node);
      },
      0);
}

}  // namespace qel
