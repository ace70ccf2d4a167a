#include "story/nodes/GuideCueNode.h"

#include <algorithm>

#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "qel/base/ScreenLayers.h"
#include "story/RootNode.h"
#include "story/StoryContext.h"
#include "story/StoryTexts.h"
#include "story/nodes/TalkBox.h"
#include "story/widgets/GuideWidget.h"

namespace qel {

namespace {

// The numbers that GuideWidget has for the sides from which a hand comes.
constexpr int kFromBelow = 3, kFromTheRight = 4, kStraightFromBelow = 5, kFromTheLeft = 7;
// About the size of the hand, in pixels.
constexpr float kHand = 80;
// Pixels that the hand needs from the middle of its target to the edge of the screen.
constexpr float kRoom = 140;

}  // namespace

GuideCueNode::GuideCueNode(RootNode& scene, std::string id, const Config&) : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout("asset/ui/GuideHint.csb"));
  setVisible(false);
  setTouchable(false);
}

GuideCueNode::~GuideCueNode() = default;

void GuideCueNode::say(const Click::Say& words) {
  Node& bubble = child("bubble");
  bubble.setVisible(!words.content.empty());
  if (words.content.empty()) return;
  bubble.child<RichText>("text").setText(storyMarkup(context(), words.content));
  bubble.child("name").setVisible(!words.name.empty());
  bubble.child<Label>("name").setText(storyText(context(), words.name));
  // A speaker with a name but without a face gets that of H001.
  const std::string guider = words.guider.empty() && !words.name.empty() ? "H001" : words.guider;
  Node& head = bubble.child("head");
  head.setVisible(!guider.empty());
  showHead(head, guider);
  bubble.child("seatWar").setVisible(words.isCampWar);
  adjustLayout(*this);
}

void GuideCueNode::point(const Rect& area, const Click::Args& cue) {
  // A target that is wider and higher than so many pixels gets a frame.
  constexpr float kBig = 260;
  _cue = cue;
  setVisible(true);
  if (!_hand) {
    Node& hand = add(loadLayout(GuideWidget::kLayout), 10);
    _hand = std::make_unique<GuideWidget>(client(), hand, GuideWidget::Data{});
  }
  _hand->view().setVisible(true);
  const bool big = area.width > kBig && area.height > kBig;
  if (big) _hand->setFrame({area.width, area.height});
  _hand->updateView(big ? "big" : "click", cue.arrowPos, {}, GuideWidget::Shown{cue.hasEffect, cue.hasHand});
  say(cue.say ? *cue.say : Click::Say{.content = cue.text ? cue.text->str : ""});
  // Makes moveTo() place everything anew, because the same target may come again with another text.
  _area = {};
  moveTo(area);
}

void GuideCueNode::moveTo(const Rect& area) {
  setVisible(true);
  const Vec2 corner = fromWorld({area.x, area.y});
  const Rect here{corner.x, corner.y, area.width, area.height};
  if (here.x == _area.x && here.y == _area.y && here.width == _area.width && here.height == _area.height) return;
  _area = here;
  _hand->view().setPosition(_area.center());
  placeHand();
  placeBubble();
}

int GuideCueNode::handFrom() const {
  // Below a target at the lower edge there is no room for a hand, so the hand comes from the side that has room.
  if (isLow() && _cue.arrowPos == kFromBelow) return _area.x < kRoom ? kFromTheRight : kFromTheLeft;
  // A hand from below leans to the right, where the screen may end.
  if (_cue.arrowPos == kFromBelow && _area.center().x > size().width - kRoom) return kStraightFromBelow;
  return _cue.arrowPos;
}

/// On a wide button the hand touches the end, so that the text can be read.
void GuideCueNode::placeHand() {
  const float middle = _area.center().x, aside = std::max(0.0f, _area.width / 2 - kHand);
  const int from = handFrom();
  Vec2 offset;
  if (from == kFromTheRight) offset.x = std::clamp(size().width - middle - 2 * kHand, 0.0f, aside);
  if (from == kFromTheLeft) offset.x = -std::clamp(middle - 2 * kHand, 0.0f, aside);
  _hand->placeHand(from, offset);
}

bool GuideCueNode::isLow() const { return _area.center().y < kRoom; }

Rect GuideCueNode::bubbleAt(Vec2 middle) {
  constexpr float kEdge = 16;
  const Size card = child("bubble").size();
  const auto keep = [](float wanted, float half, float room) {
    return std::clamp(wanted, std::min(half + kEdge, room / 2), std::max(room - half - kEdge, room / 2));
  };
  const Vec2 at{keep(middle.x, card.width / 2, size().width), keep(middle.y, card.height / 2, size().height)};
  return {at.x - card.width / 2, at.y - card.height / 2, card.width, card.height};
}

Rect GuideCueNode::bubbleBeside(std::string_view side) {
  constexpr float kGap = 34;
  const Size card = child("bubble").size();
  Vec2 at = _area.center();
  if (side == "left") at.x = _area.x - kGap - card.width / 2;
  if (side == "right") at.x = _area.right() + kGap + card.width / 2;
  if (side == "up") at.y = _area.top() + kGap + card.height / 2;
  if (side == "down") at.y = _area.y - kGap - card.height / 2;
  // With the hand below the target, the bubble goes below the hand.
  if (side == "down" && _cue.hasHand && (handFrom() == kFromBelow || handFrom() == kStraightFromBelow)) at.y -= kHand;
  // At the lower edge of the screen there are other buttons in the same row, so the bubble goes above them. Elsewhere
  // the hand may be on the left.
  if (isLow() && (side == "left" || side == "right"))
    at.y = _area.top() + kGap + card.height / 2;
  else if (side == "left" && _cue.hasHand && handFrom() == kFromTheLeft)
    at.x -= kHand;
  if (_cue.textOffset.size() == 2) at = at + Vec2{_cue.textOffset[0], _cue.textOffset[1]};
  return bubbleAt(at);
}

void GuideCueNode::placeBubble() {
  Node& bubble = child("bubble");
  Rect card;
  if (_cue.say && !_cue.say->position.empty()) {
    const Vec2 anchor =
        _cue.say->anchorPoint.size() == 2 ? Vec2{_cue.say->anchorPoint[0], _cue.say->anchorPoint[1]} : Vec2{};
    card = bubbleAt(calcPosition(_cue.say->position, size()) +
                    Vec2{(0.5f - anchor.x) * bubble.size().width, (0.5f - anchor.y) * bubble.size().height});
  } else {
    const std::string wanted = _cue.text ? _cue.text->style : "up";
    card = bubbleBeside(wanted);
    // At the edge of the screen the wanted side may have no room, and the bubble would hide the target.
    for (const std::string& side : {std::string("up"), std::string("down"), std::string("right"), wanted})
      if (card.meets(_area)) card = bubbleBeside(side);
  }
  bubble.setAnchor({0.5f, 0.5f}).setPosition(card.center());
}

void GuideCueNode::showText(const Show& args) {
  setVisible(true);
  if (_hand) _hand->view().setVisible(false);
  say({.content = args.data.str});
  _cue.say = Click::Say{.position = args.position.empty() ? StoryPosition{0.5f, 0.5f} : args.position,
                        .anchorPoint = {0.5f, 0.5f}};
  placeBubble();
}

const ActionTable& GuideCueNode::table() {
  static const ActionTable kActions{{"show", actions::make(&GuideCueNode::showText)}};
  return kActions;
}

}  // namespace qel
