#include "qel/base/PopupViewGroup.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Arrange.h"
#include "engine/Backdrop.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Shade.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ToastManager.h"
#include "qel/base/ViewNode.h"
#include "qel/base/ViewRegistry.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {
constexpr int kBackgroundZ = 1;
constexpr int kFirstPopupZ = 10;

/// Puts a popup's lower left corner back into that of its parent after its size has changed. Transitions anchor popups
/// at another point than their corner.
void placeByAnchor(Node& node) {
  node.setPosition(node.anchor().x * node.size().width, node.anchor().y * node.size().height);
}

/// True when the popup has scenery of its own. It then stays visible behind the popups above it.
bool hasBackdrop(const QelPopupViewMediator& popup) {
  return std::ranges::any_of(popup.view().children(),
                             [](const auto& child) { return dynamic_cast<Backdrop*>(child.get()); });
}

/// True when nothing in the view can be pressed but buttons of this style.
bool offersOnly(const Node& view, Button::Style style) {
  if (!view.visible()) return true;
  const auto* button = dynamic_cast<const Button*>(&view);
  if ((button && button->style() != style) || dynamic_cast<const TextReceiver*>(&view)) return false;
  // In a popup with only a close button, everything else that answers a tap is a choice, except cells, which only say
  // what an item is.
  const bool isChoice = !button && view.hasTouchListeners() && !dynamic_cast<const Cell*>(&view);
  if (isChoice && style == Button::Style::Close) return false;
  return std::ranges::all_of(view.children(), [style](const auto& child) { return offersOnly(*child, style); });
}
}  // namespace

/// Darkens what lies under the top popup. That popup decides what a tap beside it and the Back key do. Enter and the
/// space bar do the same where the player has nothing to choose or to write.
class PopupViewGroup::Mask : public Shade {
 public:
  explicit Mask(PopupViewGroup& group) : _group(group) {
    // So that the taps that have opened a popup can't close it at once.
    setCostly(true);
    keep(tapped().connect([this] {
      if (stage()->warnOfUnfinishedText()) return;
      QelPopupViewMediator* const top = _group.top();
      // The player is still writing in the popup, because his text was refused, and doesn't want to leave it.
      const auto* writer = dynamic_cast<const Node*>(stage()->textReceiver());
      if (top && writer && writer->standsIn(top->view())) return;
      if (top) top->onTouchMaskLayer();
      // Most popups close. In one that doesn't, the close button rocks to show the way out.
      if (!top || top != _group.top()) return;
      if (Node* button = top->view().find("btn_close"); button && button->shown()) button->run(rock());
    }));
  }
  void show(bool shown) {
    stopActions();
    setVisible(shown).setTouchable(true).setOpacity(255);
  }
  /// Fades the mask out, so that the screen doesn't flash before a next popup. It is gone before the screen takes taps.
  void fade() { setVisible(true).setTouchable(false).run(sequence({fadeOut(0.2f).eased(Ease::inQuad), hide()})); }
  bool onKey(Key key) override {
    QelPopupViewMediator* const top = _group.top();
    if ((key == Key::Enter || key == Key::Space) && top) {
      if (offersOnly(top->view(), Button::Style::Main)) return tap(), true;
      // Some popups ignore taps beside them, but all can be left with their close button.
      if (offersOnly(top->view(), Button::Style::Close)) return stage()->key(Key::Back), true;
    }
    if (key != Key::Back) return false;
    if (top) top->onBack();
    return true;
  }

 private:
  PopupViewGroup& _group;
};

PopupViewGroup::PopupViewGroup(Client& client, Node& parent, int z)
    : _client(client),
      _layer(parent.add(std::make_unique<Node>(), z)),
      _mask(_layer.add(std::make_unique<Mask>(*this), -1)),
      _picturesFreed(client.clock().seconds()) {
  _layer.setName("popups").setAnchor({0, 0}).setSize(parent.size());
  _mask.setName("mask").setAnchor({0, 0}).setSize(parent.size()).setVisible(false);
}

void PopupViewGroup::end() {
  closeAllPopups();
  // Popups that are still leaving aren't in the stack any more, and nothing else ends them once this group is silent.
  std::vector<ViewNode*> leaving;
  for (const auto& child : _layer.children())
    if (auto* popup = dynamic_cast<ViewNode*>(child.get())) leaving.push_back(popup);
  for (ViewNode* popup : leaving) popup->end();
  silence();
  _layer.remove();
}

QelPopupViewMediator& PopupViewGroup::addPopupView(const Route& route, std::function<void(const Payload&)> closed,
                                                   const PopupOptions& options) {
  const ViewInfo& info = _client.views().require(route.view);
  if (info.kind != ViewKind::Popup) throw std::logic_error(info.name + " is no popup");

  // A finger that is still down has no effect any more, neither on what lies below nor on the new popup.
  _client.stage().cancelTouches();
  const int z = _stack.empty() ? kFirstPopupZ : _stack.back().z + 2;
  ViewNode& node = ViewNode::make(_client, info, _layer, z);
  auto& popup = static_cast<QelPopupViewMediator&>(node.mediator());
  popup._group = this;
  popup._closed = std::move(closed);
  _stack.push_back({&popup, z, options, makeBackground(options)});
  showTop();

  _client.get<Audio>().play("Se_Pop_Common_Mid");
  popup.onRegister();
  popup.adjustLayout(_client.scene().getFullScreenFrame());
  // enterWithData may give the button something else to do.
  if (Node* button = popup.view().find("btn_close")) popup.onTap(*button, [&popup] { popup.close(); });
  const QelPopupViewMediator* const around = std::exchange(_entering, &popup);
  const std::string music = _client.get<Audio>().currentMusic();
  try {
    info.enter(popup, route.payload);
  } catch (...) {
    // Nothing half built stays on the screen.
    popup._closed = {};
    removePopupView(popup, ViewTransitionType::kNone);
    _entering = around;
    throw;
  }
  _entering = around;
  _hasMusic |= _client.get<Audio>().currentMusic() != music;
  // The popup may have closed itself in enterWithData.
  if (popup.silenced()) return popup;
  // Seconds in which the result of a fight takes no taps, because the player may still be tapping as in the fight.
  constexpr float kResultGlance = 1;
  protect(std::exchange(_expectsResult, false) ? kResultGlance : kGlance);

  const auto entered = [&popup, &node] {
    // The window may have changed meanwhile.
    placeByAnchor(node);
    popup.client().get<ToastManager>().makeRoom();
    popup.didFinishEnterTransition();
  };
  if (const auto transition = ViewTransitionFactory::create(options.transition)) {
    transition->run(node, popup.bind(entered));
  } else {
    entered();
  }
  return popup;
}

void PopupViewGroup::removePopupView(QelPopupViewMediator& popup, ViewTransitionType type) {
  const auto found = std::ranges::find_if(_stack, [&](const Record& record) { return record.popup == &popup; });
  if (found == _stack.end()) return;
  Node* background = found->background;
  // False for a popup that closes itself while it is being opened, or below another popup or screen.
  const bool wasSeen = &popup == top() && &popup != _entering && _layer.shown();
  _stack.erase(found);
  if (wasSeen) {
    // A finger that is still down meant what is about to go.
    _client.stage().cancelTouches();
    // What lies below comes up again, be it another popup or the screen.
    _client.stage().protect(_client.stage().root());
    // The notice on the screen was placed where the popup left room, and may now cover the screen's title.
    _client.stage().atFrameEnd(bind([this] { _client.get<ToastManager>().makeRoom(); }));
  }

  ViewNode& node = ViewNode::of(popup);
  const auto leave = [this, &popup, &node, background, wasSeen] {
    if (background) background->remove();
    showTop();
    // With a background nobody has seen the screen itself darkened, so nothing has to fade.
    if (_stack.empty() && wasSeen && !background) _mask.fade();
    // Only at the end of the frame, because the popup's callback may open another popup or another screen.
    if (_hasMusic) _client.stage().atFrameEnd(bind([this] { resumeMusic(); }));
    freePictures();
    popup.didFinishExitTransition();
    node.end();
  };
  const auto transition = wasSeen ? ViewTransitionFactory::create(type) : nullptr;
  if (!transition) return leave();
  node.setTouchable(false);
  ScrollView::stopAllIn(popup.view());
  transition->run(node, bind(leave));
}

/// Frees pictures that are no longer used. Otherwise this happens when screens change, which they don't while somebody
/// only opens popups. Painting a picture again takes up to a whole frame, so those of the last minutes stay.
void PopupViewGroup::freePictures() {
  constexpr double kPause = 120;
  const double now = _client.clock().seconds();
  if (!_stack.empty() || now - _picturesFreed < kPause) return;
  _picturesFreed = now;
  _client.stage().atFrameEnd([] { Pictures::freeUnused(); });
}

void PopupViewGroup::resumeMusic() {
  const QelSceneMediator& scene = _client.scene();
  if (!_stack.empty() || !scene.settled()) return;
  _hasMusic = false;
  _client.get<Audio>().playMusic(scene.getCurrentMusicId());
}

void PopupViewGroup::protect(float glance) { _client.stage().protect(_layer, glance); }

void PopupViewGroup::closeAllPopups() {
  while (QelPopupViewMediator* popup = top()) removePopupView(*popup, ViewTransitionType::kNone);
}

void PopupViewGroup::setVisible(bool visible) { _layer.setVisible(visible); }

bool PopupViewGroup::isCoveringFullScreen() const {
  return std::ranges::any_of(_stack, [](const Record& record) { return record.options.fullScreen; });
}

QelPopupViewMediator* PopupViewGroup::getViewAtIndex(int index) const {
  const int count = static_cast<int>(_stack.size());
  const int place = index < 0 ? count + index : index - 1;
  return place < 0 || place >= count ? nullptr : _stack[static_cast<std::size_t>(place)].popup;
}

void PopupViewGroup::adjustLayout(const ViewFrame& frame) {
  _layer.setSize(frame.size());
  _mask.setSize(frame.size());
  for (const Record& record : _stack) {
    // Before adjustLayout, because some popups ask there for their place on the screen.
    placeByAnchor(ViewNode::of(*record.popup).setSize(frame.size()));
    record.popup->adjustLayout(frame);
  }
}

Node* PopupViewGroup::makeBackground(const PopupOptions& options) {
  if (options.background.empty()) return nullptr;
  Sprite& picture = _layer.add(std::make_unique<Sprite>(options.background), kBackgroundZ);
  const Size size = _layer.size();
  const Rect screen{0, 0, size.width, size.height};
  switch (options.adaption) {
    case PopupOptions::Adaption::Stretch:
      stretch(picture, screen);
      break;
    case PopupOptions::Adaption::Cover:
      coverRegion(picture, screen);
      break;
    case PopupOptions::Adaption::Fit:
      fitRegion(picture, screen);
      break;
    case PopupOptions::Adaption::None:
      center(picture, screen);
      break;
  }
  return &picture;
}

void PopupViewGroup::showTop() {
  // The background of the highest popup that has one stays behind those above it, and so does a popup with scenery.
  bool backgroundShown = false, backdropShown = false;
  for (auto record = _stack.rbegin(); record != _stack.rend(); ++record) {
    const bool isBehind = !backdropShown && hasBackdrop(*record->popup);
    ViewNode::of(*record->popup).setVisible(record == _stack.rbegin() || isBehind);
    backdropShown = backdropShown || isBehind;
    if (!record->background) continue;
    record->background->setVisible(!backgroundShown);
    backgroundShown = true;
  }
  _mask.show(!_stack.empty());
  if (_stack.empty()) return;
  const Record& top = _stack.back();
  _mask.setZ(top.z - 1);
  _mask.setDarkness(top.options.maskOpacity * 100 / 255);
  _mask.setTone(top.options.maskColor);
}

}  // namespace qel
