/*
 * Drives a client as a player would: finds nodes by what they show, sends touches and text to the
 * stage, and lets game time pass by calling `_step` frame by frame. Waiting for something goes
 * through waitFor, which plays frames until a condition holds or throws StuckPlayer with a
 * description of the screen. Taps and drags on a named thing begin with scrollTo, which needs a
 * still screen, and end with waitUntilStill, so that the next call finds a settled one.
 */
#include "app/AutoPlayer.h"

#include <algorithm>
#include <cmath>

#include "engine/Stage.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/Client.h"
#include "qel/base/Curtains.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/GuideTargets.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/WaitingHandler.h"
#include "qel/gameplay/common/PriceGuard.h"

namespace qel {

namespace {

constexpr double kFrame = 1.0 / 30;

bool onScreen(const Node& node) {
  const Size screen = node.stage()->size();
  return node.worldBounds().meets({0, 0, screen.width, screen.height});
}

// Visits a node before its children and leaves out all that is inside a hidden one. The searches
// below rely on this order when they let a later match replace an earlier one.
template <class Visit>
void visitVisible(Node& node, const Visit& visit) {
  if (!node.visible()) return;
  visit(node);
  // An edit box has a label of its own with the same text, which would count twice.
  if (dynamic_cast<EditBox*>(&node)) return;
  for (const auto& child : node.children()) visitVisible(*child, visit);
}

Node* findByPath(Node& root, std::string_view path) {
  const std::size_t dot = path.find('.');
  Node* found = nullptr;
  visitVisible(root, [&](Node& node) {
    if (node.name() != path.substr(0, dot)) return;
    // For "main.btn_ok" each visible node named "main" is asked for "btn_ok". If a view and a
    // popup above it both have a "main", the popup's wins, but only when its button is shown.
    Node* target = dot == std::string_view::npos ? &node : node.find(path.substr(dot + 1));
    // Nodes that are visited later lie above.
    if (target && target->shown()) found = target;
  });
  return found;
}

Node* findByText(Node& root, std::string_view text) {
  Node* exact = nullptr;
  Node* part = nullptr;
  visitVisible(root, [&](Node& node) {
    const std::string shown = node.shownText();
    if (shown.empty() || !onScreen(node)) return;
    // No early return here: a later node with the same text lies above this one. An exact match
    // beats a partial one wherever they lie, so "Sell" finds that button even under a "Sell all".
    if (shown == text) exact = &node;
    if (shown.find(text) != std::string::npos) part = &node;
  });
  return exact ? exact : part;
}

}  // namespace

// Rounds to whole frames: 0.2 s are 6 of them, and less than half a frame plays none.
void AutoPlayer::run(double seconds) {
  for (long frames = std::lround(seconds / kFrame); frames > 0; --frames) _step();
}

bool AutoPlayer::isStill() const {
  if (!_client.hasScene()) return false;
  const Size screen = _client.stage().size();
  // The middle stands for the whole screen. This comes before the look at alerts, so an alert
  // doesn't count as still while touches there are held off.
  if (_client.stage().isProtectedAt({screen.width / 2, screen.height / 2})) return false;
  // An alert lies over everything, so it doesn't matter what moves below.
  return _client.alerts().top() || (_client.scene().settled() && !_client.curtains().visible() &&
                                    !_client.gameServer().getWaitingHandler().waiting());
}

void AutoPlayer::waitUntilStill() {
  // An answer and what it starts need a moment.
  run(0.2);
  waitFor([this] { return isStill(); }, "a quiet moment");
}

void AutoPlayer::waitFor(const std::function<bool()>& condition, std::string_view what, double timeout) {
  // The condition is asked before the first frame, so what already holds costs no time. The
  // timeout counts played frames, not real time.
  for (double waited = 0; !condition(); waited += kFrame) {
    if (waited > timeout)
      throw StuckPlayer("\"" + std::string(what) + "\" did not come within " + std::to_string(std::lround(timeout)) +
                        " s. " + describeScreen());
    _step();
  }
}

void AutoPlayer::wait(std::string_view what, double timeout) {
  // A view must also have come to rest, while any other thing only has to be seen and may still be
  // moving.
  waitFor([&] { return viewName() == what ? isStill() : find(what) != nullptr; }, what, timeout);
}

Node* AutoPlayer::find(std::string_view what) const {
  Node& root = _client.stage().root();
  // A path goes before a text, and a tutorial's name is tried last; that one needs a scene.
  if (Node* node = findByPath(root, what)) return node;
  if (Node* node = findByText(root, what)) return node;
  return _client.hasScene() ? _client.guideTargets().find(what) : nullptr;
}

Node& AutoPlayer::require(std::string_view what) {
  Node* node = nullptr;
  waitFor([&] { return (node = find(what)) != nullptr; }, what);
  return *node;
}

Vec2 AutoPlayer::scrollTo(std::string_view what) {
  waitFor([&] { return isStill() && find(what); }, what);
  Node& node = *find(what);
  // Goes outwards through all parents, because a list can lie within another and each has to
  // scroll.
  for (Node* around = node.parent(); around; around = around->parent())
    if (auto* list = dynamic_cast<ScrollView*>(around)) list->reveal(node, false);
  // Measured only after the lists have scrolled, since that moves the node.
  const Vec2 middle = node.worldBounds().center();
  const Size screen = _client.stage().size();
  if (!Rect{0, 0, screen.width, screen.height}.contains(middle))
    throw StuckPlayer("\"" + std::string(what) + "\" lies outside of the screen");
  waitFor([&] { return !_client.stage().isProtectedAt(middle); }, what);
  return middle;
}

void AutoPlayer::tap(std::string_view what) {
  const Vec2 at = scrollTo(what);
  // Looked up again, because scrollTo may have played frames since it found the node, and a
  // pointer from before could be stale.
  const Node* node = find(what);
  // The thing has left the screen during the wait.
  if (!node) return tap(what);
  Stage& stage = _client.stage();
  const bool answered = stage.touch({.phase = Touch::Phase::Began, .at = at});
  const Node* taker = stage.holder(0);
  // A price guard lies in the button that it guards, so that button is the one that is tapped.
  if (dynamic_cast<const PriceGuard*>(taker)) taker = taker->parent();
  // When the touch has opened a popup at once, no node holds it any more.
  const bool taken = taker ? node->standsIn(*taker) || taker->standsIn(*node) : answered;
  // The path is written down before the next frame, which may remove the node that took the touch.
  const std::string instead = taken ? "" : taker ? pathOf(*taker) + ", which lies over it" : "nothing";
  _step();
  // A touch that something else took is canceled, so that the wrong button isn't pressed, and it
  // is over before the error is thrown.
  stage.touch({.phase = taken ? Touch::Phase::Ended : Touch::Phase::Canceled, .at = at});
  if (!taken) throw StuckPlayer("A tap on \"" + std::string(what) + "\" reaches " + instead + ". " + describeScreen());
  waitUntilStill();
}

// Unlike a tap on a named thing this neither checks who takes the touch nor waits for a still
// screen afterwards.
void AutoPlayer::tap(Vec2 at) {
  _client.stage().touch({.phase = Touch::Phase::Began, .at = at});
  _step();
  _client.stage().touch({.phase = Touch::Phase::Ended, .at = at});
  _step();
}

void AutoPlayer::drag(std::string_view what, Vec2 by) {
  const Vec2 from = scrollTo(what);
  _client.stage().touch({.phase = Touch::Phase::Began, .at = from});
  constexpr int kSteps = 8;
  for (int i = 1; i <= kSteps; ++i) {
    _step();
    // One move in each frame: a drag by 80 pixels goes 10 at a time, and the eighth move reaches
    // the full distance, where the touch then ends.
    _client.stage().touch({.phase = Touch::Phase::Moved, .at = from + by * (static_cast<float>(i) / kSteps)});
  }
  _step();
  _client.stage().touch({.phase = Touch::Phase::Ended, .at = from + by});
  waitUntilStill();
}

void AutoPlayer::type(std::string_view text) {
  // The text goes to whichever field has the keyboard, so the field must have been tapped before.
  if (!_client.stage().textReceiver()) throw StuckPlayer("No field has the keyboard. " + describeScreen());
  _client.stage().text(text);
  _step();
}

std::string AutoPlayer::text(std::string_view what) {
  std::string all;
  // Takes texts from a node before those inside it. Unlike texts, it includes what has scrolled
  // off the screen.
  visitVisible(require(what), [&](Node& node) {
    const std::string text = node.shownText();
    if (!text.empty()) all += (all.empty() ? "" : " ") + text;
  });
  return all;
}

std::string AutoPlayer::viewName() const {
  if (!_client.hasScene()) return {};
  // Asked from the top down: an alert hides the popups, and a popup hides the view.
  if (const auto* alert = _client.alerts().top()) return alert->getViewName();
  QelSceneMediator& scene = _client.scene();
  if (const auto* popup = scene.popups().top()) return popup->getViewName();
  return scene.topView() ? scene.getTopViewName() : scene.getViewName();
}

std::vector<std::string> AutoPlayer::texts() const {
  std::vector<std::string> texts;
  visitVisible(_client.stage().root(), [&](Node& node) {
    std::string text = node.shownText();
    if (!text.empty() && onScreen(node)) texts.push_back(std::move(text));
  });
  return texts;
}

std::string AutoPlayer::describeScreen() const {
  constexpr std::size_t kEnough = 800;
  std::string screen = "The screen shows " + (viewName().empty() ? "no view" : viewName()) + ":";
  const auto all = texts();
  // Begins at the end of the list, so that what lies on top is named first and survives the limit.
  // The last text is added whole and may go beyond it.
  for (auto text = all.rbegin(); text != all.rend() && screen.size() < kEnough; ++text) screen += " [" + *text + "]";
  return screen;
}

}  // namespace qel
