#include "qel/base/BaseWidget.h"

#include <algorithm>

#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/base/GuideTargets.h"

namespace qel {

namespace {

void silenceOne(Owner& object) {
  if (auto* part = dynamic_cast<ScreenPart*>(&object)) return part->silenceAll();
  object.silence();
}

}  // namespace

ScreenPart::~ScreenPart() {
  while (!_managed.empty()) _managed.pop_back();
}

void ScreenPart::onTap(Node& node, std::function<void()> handler) {
  keep(node.tapped().connect(std::move(handler)));
}

void ScreenPart::setText(std::string_view path, std::string_view text) { label(path).setText(text); }

Label& ScreenPart::label(std::string_view path) const {
  Node& node = child(path);
  if (auto* label = dynamic_cast<Label*>(&node)) return *label;
  return node.child<Label>("name");  // the caption of a button
}

void ScreenPart::dispose(const Owner& object) {
  const auto found = std::find_if(_managed.begin(), _managed.end(), [&](const auto& held) { return held.get() == &object; });
  if (found == _managed.end()) return;
  // It may be running right now, so it is silent at once and freed at the end of the frame.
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

void ScreenPart::redPoint(Node& node, std::function<bool()> check) {
  if (_redPoints.empty()) mapEvent(EVT_REDPOINT_REFRESH, &ScreenPart::refreshRedPoints);
  Node& point = node.add(std::make_unique<RedPoint>(), 999);
  point.setPosition(node.size().width - 4, node.size().height - 4);
  _redPoints.push_back([&node, &point, check = std::move(check)] {
    point.setPosition(node.size().width - 4, node.size().height - 4);
    point.setVisible(check());
  });
  _redPoints.back()();
}

void ScreenPart::refreshRedPoints() {
  for (const auto& refresh : _redPoints) refresh();
}

void ScreenPart::setClickEnv(std::string_view key, Node& node, std::function<void()> press) {
  client().guideTargets().setClickEnv(key, node, press ? std::function<void()>(bind(std::move(press))) : nullptr);
}

void ScreenPart::notifyWaiting(std::string_view signal) { client().guideTargets().notifyWaiting(signal); }

Node& ScreenPart::addLayout(Node& parent, const char* layout) { return parent.add(loadLayout(layout)); }

}  // namespace qel
