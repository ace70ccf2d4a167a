/*
 * Covers the screen for two purposes that share one node. flashScreen() runs a sequence of colours
 * on a large fill of its own. For tutorials, mask() and openHole() set the darkness, the hole and
 * the tap callback, which onTouch() and draw() then read. Hole and touch points are compared in
 * this node's space, so both go through fromWorld() first.
 */
#include "story/nodes/MaskNode.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Skin.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "qel/base/Client.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ScreenLayers.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/utils/Audio.h"
#include "story/RootNode.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/nodes/FillNode.h"

namespace qel {

namespace {
// Tags of the actions that flash the screen and light up the hole's edge.
constexpr int kFlash = 1, kShine = 2;
constexpr float kCorner = 20;

/// The back or close button inside `node` at this point of the screen; null when there is none.
Button* exitButtonAt(const Node& node, Vec2 at) {
  // A hidden node hides everything inside it, so the search doesn't go deeper there.
  if (!node.visible()) return nullptr;
  for (const auto& child : node.children()) {
    auto* button = dynamic_cast<Button*>(child.get());
    const bool leadsOut = button && (button->style() == Button::Style::Back || button->style() == Button::Style::Close);
    if (leadsOut && button->visible() && button->worldBounds().contains(at)) return button;
    if (Button* inside = exitButtonAt(*child, at)) return inside;
  }
  return nullptr;
}
}  // namespace

MaskNode::MaskNode(RootNode& scene, std::string id, const Config&)
    : FrontNode(scene, std::move(id)), _flash(make<FillNode>(Color::hex(0x000000))) {
  _flash.setAnchor({0, 0}).setSize({4000, 4000}).setOpacity(0);
}

// --- colours

ActionDefinition::Stop MaskNode::flashScreen(const Flash& args, ActionDefinition::Done done) {
  setVisible(true);
  // Each colour adds only the steps whose time is above 0. With alpha 0.5, fadein 0.2, duration 1
  // and fadeout 0.3, the opacity rises to 127.5, stays for a second and falls to 0, after 1.5
  // seconds in all.
  std::vector<Action> steps;
  for (const FlashColor& each : args.arr) {
    const Color color = GameStyle::stringToColor(each.color);
    const float opacity = 255 * std::clamp(each.alpha, 0.0f, 1.0f);
    steps.push_back(callWithNode([color](Node& node) { node.setColor(color); }));
    if (each.fadein > 0) steps.push_back(fadeTo(each.fadein, opacity));
    if (each.duration > 0) {
      steps.push_back(callWithNode([opacity](Node& node) { node.setOpacity(opacity); }));
      steps.push_back(delay(each.duration));
    }
    if (each.fadeout > 0) steps.push_back(fadeTo(each.fadeout, 0));
  }
  steps.push_back(callWithNode([clear = !args.isSave](Node& node) {
    if (clear) node.setOpacity(0);
  }));
  steps.push_back(call(std::move(done)));
  // A new flash replaces a running one, whose `done` is then not called, because it is the last
  // step of the stopped sequence.
  _flash.stopActionsByTag(kFlash);
  _flash.run(sequence(std::move(steps)).tagWith(kFlash));
  // Stopping clears the colour even with `isSave`, and doesn't call `done`.
  return [this] {
    _flash.stopActionsByTag(kFlash);
    _flash.setOpacity(0);
  };
}

// --- tutorials

void MaskNode::mask(bool touchMask, float opacity) {
  setVisible(true);
  _touchMask = touchMask;
  _darkness = std::clamp(opacity, 0.0f, 1.0f);
}

void MaskNode::openHole(const Rect& hole, std::function<void()> tapped) {
  const Vec2 corner = fromWorld({hole.x, hole.y});
  // Only the corner is converted. Width and height are taken over as they are.
  _hole = {corner.x, corner.y, hole.width, hole.height};
  _tapped = std::move(tapped);
}

void MaskNode::closeHole() {
  _hole = {};
  _tapped = {};
}

void MaskNode::hideMask() {
  closeHole();
  _touchMask = false;
  setVisible(false);
}

bool MaskNode::inHole(Vec2 at) const {
  // The edges belong to the hole, so without the check of the width an empty hole at 0, 0 would
  // still contain that one point.
  return _hole.width > 0 && at.x >= _hole.x && at.x <= _hole.right() && at.y >= _hole.y && at.y <= _hole.top();
}

bool MaskNode::onTouch(const Touch& touch) {
  const Vec2 at = fromWorld(touch.at);
  // Until the finger is lifted, this only tells whether the mask claims the touch. Everything
  // below happens once per tap.
  if (touch.phase != Touch::Phase::Ended) return hits(at);
  if (inHole(at)) {
    // The callback is taken out before it runs. So it runs once at most, and it may open the next
    // hole with a new callback, which stays in place.
    if (const auto tapped = std::exchange(_tapped, {})) tapped();
    return true;
  }
  if (!_touchMask) return true;
  // While the skip button shows, back and close buttons work, too. The tutorial then stops, and begins again another
  // time.
  if (getScene().getChildById("guideSkipButton")->visible()) {
    QelPopupViewMediator* popup = client().scene().popups().top();
    // An open popup lies over the scene, so only its buttons count while there is one.
    if (Button* exitButton =
            exitButtonAt(popup ? popup->view() : screenLayer(client(), ScreenLayer::Scene), touch.at)) {
      context().getAgent().stop();
      // The tap comes last, as it may lead away from this screen. Nothing of this node is used
      // after it.
      return exitButton->tap(), true;
    }
  }
  client().get<Audio>().play("Se_Click_Common_Tab");
  if (_hole.width <= 0) return true;
  // After a tap beside the hole, the hole shines for a moment.
  stopActionsByTag(kShine);
  run(progress(0.7f, [this](Node&, float share) { _shine = share < 1 ? 1 - share : 0; }).tagWith(kShine));
  return true;
}

void MaskNode::draw(Renderer& renderer, const Transform& world, const Look& look) {
  // The shine also darkens a faint mask for a moment: at a shine of 0.8 the darkness is at least
  // 0.4, which gives the night colour an alpha of 102.
  const float darkness = std::max(_darkness, 0.5f * _shine);
  PaperBrush brush(renderer, world, look);
  brush.setWobble(0);
  if (darkness <= 0) {
    if (_hole.width > 0) brush.line(_hole, kCorner, 4, Color::hex(0xFFC24A));
    return;
  }
  const Rect all{0, 0, size().width, size().height};
  const Color night = Color::hex(0x0E0B2B, static_cast<std::uint8_t>(255 * darkness));
  if (_hole.width <= 0) return brush.fill(all, 0, night);
  // The hole is drawn into the mask first, so that the dark fill leaves it out. The edge is drawn
  // after endMask(), so that the mask doesn't cut it.
  renderer.beginMask(true);
  brush.fill(_hole, kCorner, Color::hex(0xFFFFFF));
  renderer.useMask();
  brush.fill(all, 0, night);
  renderer.endMask();
  brush.line(_hole, kCorner, 3, Color::hex(0xFFC24A));
}

const ActionTable& MaskNode::table() {
  static const ActionTable kActions{{"flashScreen", actions::make(&MaskNode::flashScreen)},
                                    {"show", actions::make(&MaskNode::show)},
                                    {"hide", actions::make(&MaskNode::hideMask)}};
  return kActions;
}

}  // namespace qel
