/*
 * Ties taps, timers, red points and managed objects to the life of a screen part, and sets the
 * texts of its nodes. Callbacks are handed to keep, and silencing goes down through managed parts,
 * so an ended part and what it manages fall quiet together.
 */
#include "qel/base/BaseWidget.h"

#include <algorithm>

#include "engine/Layout.h"
#include "engine/LayoutRules.h"
#include "engine/Markup.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "qel/base/Events.h"
#include "qel/base/GuideTargets.h"
#include "qel/base/ScreenLayers.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

void silenceOne(Owner& object) {
  // A part has managed objects of its own, which silence alone would not reach.
  if (auto* part = dynamic_cast<ScreenPart*>(&object)) return part->silenceAll();
  object.silence();
}

const char* tapSound(const Node& node) {
  const auto* button = dynamic_cast<const Button*>(&node);
  if (!button) return "Se_Click_Common_3";
  switch (button->rank()) {
    case Button::Rank::Back:
    case Button::Rank::Close:
      return "Se_Click_Close_2";
    case Button::Rank::Quiet:
      return "Se_Click_Common_2";
    default:
      return "Se_Click_Common_1";
  }
}

}  // namespace

// Freed from the back, so that an object can still use those before it in the list while it ends.
ScreenPart::~ScreenPart() {
  while (!_managed.empty()) _managed.pop_back();
}

void ScreenPart::onTap(Node& node, std::function<void()> handler) {
  // The sound is chosen now, so a rank that the button gets later doesn't change it.
  keep(node.tapped().connect([this, sound = tapSound(node), handler = std::move(handler)] {
    get<Audio>().play(sound);
    handler();
  }));
}

void ScreenPart::setText(std::string_view path, std::string_view text) {
  if (auto* rich = dynamic_cast<RichText*>(&child(path))) return rich->setText(escapeMarkup(text));
  label(path).setText(text);
}

void ScreenPart::setRichText(std::string_view path, std::string_view markup) {
  view().child<RichText>(path).setText(markup);
}

void ScreenPart::setRichText(std::string_view path, std::string_view key, const Value& params) {
  Value safe = Value::map();
  // Only the values are escaped: marks in the key's own text work, while a "<b>" inside a player's
  // name stays plain letters.
  for (const auto& [name, value] : params.members()) safe.set(name, escapeMarkup(value.text()));
  setRichText(path, text(key, safe));
}

Label& ScreenPart::label(std::string_view path) const {
  Node& node = child(path);
  if (auto* label = dynamic_cast<Label*>(&node)) return *label;
  return node.child<Label>("name");  // the caption of a button
}

void ScreenPart::dispose(const Owner& object) {
  const auto found =
      std::find_if(_managed.begin(), _managed.end(), [&](const auto& held) { return held.get() == &object; });
  if (found == _managed.end()) return;
  // It may be running right now, so it is silent at once and freed at the end of the frame.
  silenceOne(**found);
  // Shared, because std::function must be able to copy its captures; the object is freed when the
  // empty callback below is dropped.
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

void ScreenPart::redPoint(Node& node, std::function<bool()> check) {
  // One subscription serves all points of this part. Entries of points that have gone stay in the
  // list, so it isn't made again.
  if (_redPoints.empty()) mapEvent(EVT_REDPOINT_REFRESH, &ScreenPart::refreshRedPoints);
  Node& point = node.add(std::make_unique<RedPoint>(), 999);
  // Rows are filled anew while the screen stays, so a point may go long before it.
  const auto refresh = std::make_shared<std::function<void()>>([&node, &point, check = std::move(check)] {
    point.setPosition(node.size().width - 4, node.size().height - 4);
    point.setVisible(check());
  });
  // The point holds the only lasting reference, so the callback goes with it and is not run on a
  // node that has gone.
  point.keep(Connection(refresh));
  _redPoints.push_back(refresh);
  (*refresh)();
}

void ScreenPart::refreshRedPoints() {
  for (const auto& known : _redPoints)
    if (const auto refresh = known.lock()) (*refresh)();
}

void ScreenPart::setClickEnv(std::string_view key, Node& node, std::function<void()> press) {
  // An empty press is passed on as null and not wrapped, since a wrapped one would look callable.
  client().guideTargets().setClickEnv(key, node, press ? std::function<void()>(bind(std::move(press))) : nullptr);
}

void ScreenPart::notifyWaiting(std::string_view signal) { client().guideTargets().notifyWaiting(signal); }

Node& ScreenPart::addLayout(Node& parent, const char* layout) {
  const LayoutRules* rules = parent.layoutRules();
  // A parent that arranges its children places the layout itself; with free flow or no rules, the
  // layout is made to fill the parent.
  if (rules && rules->flow != LayoutRules::Flow::Free) return parent.add(loadLayout(layout));
  return addFilling(parent, loadLayout(layout));
}

}  // namespace qel
