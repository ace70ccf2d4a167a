#include "qel/base/ToastManager.h"

#include <algorithm>

#include "common/Utf8.h"
#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"
#include "qel/base/ScreenLayers.h"

namespace qel {

namespace {

// For each character
constexpr float kReadingSeconds = 0.04f;

class Tip : public Toast {
 public:
  Tip(std::string_view text, float seconds)
      : _text(text), _seconds(seconds + kReadingSeconds * static_cast<float>(utf8Length(text))) {}

  Node* setup(Client&, Node& layer) override {
    if (_text.empty()) return nullptr;
    Node& node = addFilling(layer, loadLayout("asset/ui/TipToast.csb"));
    node.child<Label>("text").setText(_text);
    return &node;
  }

  void startAnimation(Node& node, std::function<void()> finished) override {
    _place = node.position();
    node.setPosition(_place + Vec2{0, 60}).setOpacity(0);
    stay(node, std::move(finished));
  }

  void stay(Node& node, std::function<void()> finished) override {
    node.stopActions();
    node.run(fadeIn(0.1f));
    node.run(
        sequence({moveTo(0.28f, _place).eased(Ease::outBack), delay(_seconds),
                  together({moveBy(0.18f, {0, 60}).eased(Ease::inQuad), fadeOut(0.18f)}), call(std::move(finished))}));
  }

  std::string getGroupName() const override { return _text; }

 private:
  std::string _text;
  float _seconds;
  Vec2 _place;
};

}  // namespace

void ToastManager::showToast(std::unique_ptr<Toast> toast) {
  if (!toast) return;
  const std::string group = toast->getGroupName();
  const auto known = std::ranges::find_if(
      _queue, [&](const Waiting& waiting) { return !group.empty() && waiting.toast->getGroupName() == group; });
  if (known != _queue.end()) {
    if (known->node == _node) known->toast->stay(*_node, bind([this] { removeToast(); }));
    return;
  }
  Node* node = toast->setup(client(), screenLayer(client(), ScreenLayer::Toast));
  if (!node) return;
  node->setVisible(false).setTouchable(false);
  _queue.push_back({std::move(toast), node});
  if (!_node) next();
}

void ToastManager::showTip(std::string_view text, float seconds) { showToast(std::make_unique<Tip>(text, seconds)); }

void ToastManager::removeToast() {
  if (!_node) return;
  std::exchange(_node, nullptr)->remove();
  _queue.pop_front();
  next();
}

void ToastManager::next() {
  if (_queue.empty()) return;
  const Waiting& first = _queue.front();
  _node = first.node;
  _node->setVisible(true);
  first.toast->startAnimation(*_node, bind([this] { removeToast(); }));
}

}  // namespace qel
