#include "qel/base/ScreenPart.h"

#include <algorithm>

#include "config/Strings.h"
#include "config/TextTemplate.h"
#include "engine/Action.h"
#include "engine/Device.h"
#include "engine/Hold.h"
#include "engine/Layout.h"
#include "engine/LayoutRules.h"
#include "engine/Note.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RedPoint.h"
#include "engine/widgets/RichText.h"
#include "qel/base/Events.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/GuideTargets.h"
#include "qel/base/ScreenLayers.h"
#include "qel/base/TapSound.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

void silenceOne(Owner& object) {
  if (auto* part = dynamic_cast<ScreenPart*>(&object)) return part->silenceAll();
  object.silence();
}

std::string_view tapSound(const Node& node) {
  if (const auto* own = Note<TapSound>::find(node)) return own->value.id;
  const auto* button = dynamic_cast<const Button*>(&node);
  if (!button) return "Se_Click_Common_3";
  switch (button->style()) {
    case Button::Style::Back:
    case Button::Style::Close:
      return "Se_Click_Close_2";
    case Button::Style::Quiet:
      return "Se_Click_Common_2";
    default:
      return "Se_Click_Common_1";
  }
}

std::size_t lengthOfTexts(const Node& node) {
  std::size_t letters = node.shownText().size();
  for (const auto& part : node.children()) letters += lengthOfTexts(*part);
  return letters;
}

/// Seconds that it takes to read all texts on the node.
float readingTime(const Node& node) {
  constexpr float kGlance = 3, kForEach = 0.06f;
  return std::max(kGlance, kForEach * static_cast<float>(lengthOfTexts(node)));
}

}  // namespace

ScreenPart::~ScreenPart() {
  while (!_managed.empty()) _managed.pop_back();
}

void ScreenPart::onTap(Node& node, std::function<void()> handler) {
  _taps[&node] = node.tapped().connect(bind([this, &node, handler = std::move(handler)] {
    get<Audio>().play(tapSound(node));
    handler();
  }));
}

void ScreenPart::whilePressed(Node& node, std::function<void(bool)> held) {
  _presses[&node] = node.touched().connect(bind([held = std::move(held)](Node&, const Touch& touch) {
    if (touch.phase != Touch::Phase::Moved) held(touch.phase == Touch::Phase::Began);
  }));
}

void ScreenPart::showWhileHeld(std::string_view path, std::string_view note) {
  Node &button = child(path), &shown = child(note).setVisible(false);
  // The finger came down while the note was shown after an earlier tap, so this tap closes it.
  const auto closes = std::make_shared<bool>(false);
  whilePressed(button, [&shown, closes](bool held) {
    if (held) *closes = shown.visible();
    shown.stopActions();
    shown.setVisible(held);
  });
  // A long press has shown the note already, so its release is no tap.
  keep(onHold(button, [] {}));
  onTap(button, [this, &button, &shown, closes] {
    if (*closes) return;
    shown.setVisible(true).run(sequence({delay(readingTime(shown)), hide()}));
    // The next tap closes the note, so the button ignores the rest of a burst of taps.
    client().stage().protect(button);
  });
}

void ScreenPart::setText(std::string_view path, std::string_view text) {
  if (auto* rich = dynamic_cast<RichText*>(&child(path))) return rich->setText(escapeMarkup(text));
  label(path).setText(text);
}

void ScreenPart::setRichText(std::string_view path, std::string_view markup) {
  auto& rich = view().child<RichText>(path);
  rich.setText(markup);
  if (rich.linkTapped().hasListeners()) return;
  keep(rich.linkTapped().connect([this](const std::string& link) {
    if (link.starts_with("view://"))
      openLink(link);
    else
      Device::openUrl(link);
  }));
}

void ScreenPart::setRichText(std::string_view path, std::string_view key, const Value& params) {
  const std::string filled = text(key, params);
  setRichText(path, world().strings().isMarked(key) ? filled : escapeMarkup(filled));
}

Label& ScreenPart::label(std::string_view path) const {
  Node& node = child(path);
  if (auto* label = dynamic_cast<Label*>(&node)) return *label;
  // The caption of a button.
  return node.child<Label>("name");
}

void ScreenPart::dispose(const Owner& object) {
  const auto found = std::ranges::find_if(_managed, [&](const auto& held) { return held.get() == &object; });
  if (found == _managed.end()) return;
  // The object's own code may be running right now, so it is silent at once and freed at the end of the frame.
  silenceOne(**found);
  std::shared_ptr<Owner> ended = std::move(*found);
  _managed.erase(found);
  client().stage().atFrameEnd([ended = std::move(ended)] {});
}

void ScreenPart::silenceAll() {
  for (const auto& object : _managed) silenceOne(*object);
  silence();
}

void ScreenPart::every(float seconds, std::function<void()> callback) {
  keep(client().stage().scheduler().every(seconds, [callback = std::move(callback)](float) { callback(); }));
}

void ScreenPart::after(float seconds, std::function<void()> callback) {
  keep(client().stage().scheduler().after(seconds, std::move(callback)));
}

void ScreenPart::askEvery(float seconds, std::function<void()> ask) {
  every(seconds, [this, ask] {
    if (client().gameServer().link().state() == GameLink::State::Open) ask();
  });
  mapEvent(EVT_RECONNECTION_SUCC, [ask](const None&) { ask(); });
}

void ScreenPart::badge(Node& point, std::function<void()> refresh) {
  if (_redPoints.empty()) {
    mapEvent(EVT_REDPOINT_REFRESH, &ScreenPart::refreshRedPoints);
    // Where the corners are is known once the screen has been laid out.
    after(0, [this] { refreshRedPoints(); });
  }
  // Lists fill their rows anew while the screen stays, so a point may be freed long before the screen.
  const auto kept = std::make_shared<std::function<void()>>(std::move(refresh));
  point.keep(Connection(kept));
  _redPoints.push_back(kept);
  std::erase_if(_redPoints, [](const auto& known) { return known.expired(); });
  (*kept)();
}

namespace {

/// A button of the style Hung is as wide as its caption, but the card on which its point belongs has a width of its
/// own.
float rightEdge(const Node& node) {
  constexpr float kHungCard = 74;
  const auto* button = dynamic_cast<const Button*>(&node);
  return button && button->style() == Button::Style::Hung ? (node.size().width + kHungCard) / 2 : node.size().width;
}

/// Shows the point on the node's upper right corner while `count` isn't 0.
std::function<void()> onCorner(Node& node, RedPoint& point, std::function<int()> count) {
  return [&node, &point, count = std::move(count)] {
    point.setPosition(rightEdge(node) - 4, node.size().height - 4);
    const int number = count();
    point.setVisible(number > 0);
    point.setNumber(number);
  };
}

}  // namespace

Node& ScreenPart::redPoint(Node& node, std::function<bool()> check) {
  RedPoint& point = node.add(std::make_unique<RedPoint>(), 999);
  badge(point, onCorner(node, point, std::move(check)));
  return point;
}

void ScreenPart::greenPoint(std::string_view path, std::function<bool()> check) {
  Node& node = child(path);
  RedPoint& point = node.add(std::make_unique<RedPoint>(RedPoint::Kind::Green), 999);
  badge(point, onCorner(node, point, std::move(check)));
}

void ScreenPart::numberRedPoint(std::string_view path, std::function<int()> count) {
  Node& node = child(path);
  RedPoint& point = node.add(std::make_unique<RedPoint>(), 999);
  badge(point, onCorner(node, point, std::move(count)));
}

void ScreenPart::refreshRedPoints() {
  for (const auto& known : _redPoints)
    if (const auto refresh = known.lock()) (*refresh)();
}

void ScreenPart::setClickEnv(std::string_view key, Node& node, std::function<void()> press) {
  client().guideTargets().setClickEnv(key, node, press ? std::function<void()>(bind(std::move(press))) : nullptr);
}

void ScreenPart::notifyWaiting(std::string_view signal) { client().guideTargets().notifyWaiting(signal); }

Node& ScreenPart::addLayout(Node& parent, const char* layout) {
  const LayoutRules* rules = parent.layoutRules();
  if (rules && rules->flow != LayoutRules::Flow::Free) return parent.add(loadLayout(layout));
  return addFilling(parent, loadLayout(layout));
}

}  // namespace qel
