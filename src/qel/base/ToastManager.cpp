#include "qel/base/ToastManager.h"

#include <algorithm>
#include <vector>

#include "common/Utf8.h"
#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/Tab.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ScreenLayers.h"

namespace qel {

namespace {

// Seconds to read one letter.
constexpr float kReadingSeconds = 0.04f;
constexpr float kFading = 0.12f;
// Seconds. A finger comes down up to so long before the frame that notices it.
constexpr double kFrame = 0.05;
// A toast that came so many seconds before a new screen belongs to that screen, and stays.
constexpr double kBefore = 1.2;

/// Whether a node shows something that players read: texts, signs, and what can be pressed.
bool isReadable(const Node& node) {
  // Pixels. A higher panel is a card: its words count, but not its empty places.
  constexpr float kSign = 90;
  const auto* panel = dynamic_cast<const Panel*>(&node);
  return !node.shownText().empty() || dynamic_cast<const Button*>(&node) || dynamic_cast<const Tab*>(&node) ||
         (panel && !panel->look().empty() && panel->size().height <= kSign);
}

void collectReadable(const Node& node, std::vector<Rect>& read) {
  if (!node.visible() || node.opacity() <= 0) return;
  if (node.scale().x == 0 && node.parent()) {
    // A speech bubble that is closed for a moment: it opens again in the same place.
    const Size size = node.size();
    const Vec2 corner = node.position() - Vec2{size.width * node.anchor().x, size.height * node.anchor().y};
    const Vec2 at = node.parent()->toWorld(corner);
    return read.push_back({at.x, at.y, size.width, size.height});
  }
  if (isReadable(node)) read.push_back(node.worldBounds());
  for (const auto& child : node.children()) collectReadable(*child, read);
}

/// The place near the upper edge where a notice of this size covers least of what is read; of several the highest.
Vec2 freePlace(Client& client, Size size) {
  // Design pixels: the distance from the edges of the screen and from other texts, the steps in which places are tried
  // to the side and downwards, and how far below the upper edge the lowest place lies.
  constexpr float kEdge = 6, kAir = 8, kStep = 24, kDown = 4, kLowest = 130;
  const Rect safe = client.stage().safeArea();
  std::vector<Rect> read;
  if (client.hasScene()) {
    QelSceneMediator& scene = client.scene();
    const QelPopupViewMediator* alert = client.alerts().top();
    const QelPopupViewMediator* popup = alert ? alert : scene.popups().top();
    Node& guide = screenLayer(client, ScreenLayer::Guide);
    collectReadable(guide, read);
    // A story covers the screen beneath, a tutorial doesn't.
    if (alert || !guide.find("story")) collectReadable(popup ? popup->view() : scene.view(), read);
  }
  const auto covered = [&](const Rect& notice) {
    float area = 0;
    for (const Rect& other : read) {
      const float width = std::min(notice.right(), other.right()) - std::max(notice.x, other.x) + kAir;
      const float height = std::min(notice.top(), other.top()) - std::max(notice.y, other.y);
      area += std::max(0.0f, width) * std::max(0.0f, height);
    }
    return area;
  };
  Rect best;
  float least = 1e9f;
  const float middle = safe.x + (safe.width - size.width) / 2;
  for (float top = kEdge; top <= kLowest; top += kDown)
    for (float aside = 0; aside <= middle - safe.x - kEdge; aside += kStep)
      for (const float x : {middle - aside, middle + aside}) {
        const Rect notice{x, safe.top() - top - size.height, size.width, size.height};
        if (const float area = covered(notice); area < least) best = notice, least = area;
      }
  return best.center();
}

class Tip : public Toast {
 public:
  Tip(std::string_view text, float seconds)
      : _text(text), _seconds(seconds + kReadingSeconds * static_cast<float>(utf8Length(text))) {}

  Node* setup(Client& client, Node& layer) override {
    if (_text.empty()) return nullptr;
    Node& node = layer.add(loadLayout("asset/ui/TipToast.csb")).setAnchor({0.5f, 0.5f});
    node.child<Label>("tip.text").setText(_text);
    adjustLayout(node);
    _client = &client;
    return &node;
  }

  void startAnimation(Node& node, std::function<void()> finished) override {
    _place = freePlace(*_client, node.child("tip").size());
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

  void makeRoom(Node& node) override {
    _place = freePlace(*_client, node.child("tip").size());
    // Also right while the notice is still on its way to the old place.
    node.run(moveTo(0.3f, _place).eased(Ease::outQuad));
  }

  std::string getGroupName() const override { return _text; }

 private:
  std::string _text;
  float _seconds;
  Client* _client = nullptr;
  Vec2 _place;
};

}  // namespace

ToastManager::ToastManager(Client& client) : Actor(client) {
  keep(client.stage().tapped().connect([this] {
    // A toast that came while the finger was down answers this tap and has not been read, so it stays.
    const double down = this->client().clock().seconds() - this->client().stage().lastTap().held - kFrame;
    if (_since < down) fade();
  }));
  // A toast that stays was placed on the screen before. It moves in the next frame, when the new screen is laid out.
  const auto moveOver = [this] { _nextFrame = this->client().stage().scheduler().after(0, [this] { makeRoom(); }); };
  mapEvent<ViewShown>(EVT_VIEW_SHOWN, [this, moveOver](const ViewShown&) {
    if (this->client().clock().seconds() - _since > kBefore) fade();
    moveOver();
  });
  keep(client.stage().resized().connect(moveOver));
}

void ToastManager::fade() {
  if (!_node) return;
  _node->stopActions();
  _node->run(sequence({fadeOut(kFading), call(bind([this] { removeToast(); }))}));
}

void ToastManager::showToast(std::unique_ptr<Toast> toast) {
  if (!toast) return;
  const std::string group = toast->getGroupName();
  const auto known = std::ranges::find_if(
      _queue, [&](const Waiting& waiting) { return !group.empty() && waiting.toast->getGroupName() == group; });
  if (known != _queue.end()) {
    if (known->node != _node) return;
    _since = client().clock().seconds();
    return known->toast->stay(*_node, bind([this] { removeToast(); }));
  }
  Node* node = toast->setup(client(), screenLayer(client(), ScreenLayer::Toast));
  if (!node) return;
  node->setVisible(false).setTouchable(false);
  _queue.push_back({std::move(toast), node});
  if (!_node) showNext();
}

void ToastManager::showTip(std::string_view text, float seconds) { showToast(std::make_unique<Tip>(text, seconds)); }

void ToastManager::makeRoom() {
  if (_node) _queue.front().toast->makeRoom(*_node);
}

void ToastManager::removeToast() {
  if (!_node) return;
  std::exchange(_node, nullptr)->remove();
  _queue.pop_front();
  showNext();
}

void ToastManager::showNext() {
  if (_queue.empty()) return;
  const Waiting& first = _queue.front();
  _node = first.node;
  _since = client().clock().seconds();
  _node->setVisible(true);
  first.toast->startAnimation(*_node, bind([this] { removeToast(); }));
}

}  // namespace qel
