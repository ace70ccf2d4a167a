#include "qel/base/QelSceneMediator.h"

#include <algorithm>
#include <optional>

#include "common/Log.h"
#include "common/Number.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/ScrollView.h"
#include "legs/GameConfigs.h"
#include "qel/base/Curtains.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/StatisticSystem.h"
#include "qel/base/ViewNode.h"
#include "qel/base/ViewRegistry.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

// Seconds. A longer stay isn't recorded, because the player has left the device.
constexpr double kLongestStay = 600;

/// The index of a view in the stack; nothing for a view that has gone already.
template <class Stack>
std::optional<std::size_t> placeIn(const Stack& stack, const QelAreaViewMediator* view) {
  const auto found = std::ranges::find_if(stack, [&](const auto& entry) { return entry->view == view; });
  if (found == stack.end()) return {};
  return static_cast<std::size_t>(found - stack.begin());
}

}  // namespace

struct QelSceneMediator::Entry {
  Entry(QelAreaViewMediator& shown, Client& client, Node& parent, int z)
      : view(&shown), popups(client, parent, z), since(client.clock().seconds()) {}
  QelAreaViewMediator* view;
  PopupViewGroup popups;
  // When the view was opened, in seconds of the client's clock
  double since;
};

QelSceneMediator::QelSceneMediator(const ViewContext& context) : BaseViewMediator(context) {
  // Only views without a back button get the Back key from here. Otherwise it presses that button, and while a popup is
  // open, the mask under the popup takes it.
  keep(client().stage().keyPressed().connect([this](Key key) {
    if (key == Key::Back && settled() && topView()) topView()->onBack();
  }));
}
QelSceneMediator::~QelSceneMediator() = default;

void QelSceneMediator::enterScene(const Route& first) {
  if (!first.view.empty()) pushView(first);
}

void QelSceneMediator::onRemove() {
  while (!_stack.empty()) drop(_stack.size() - 1);
  if (_popupsAlone) _popupsAlone->end();
}

void QelSceneMediator::adjustLayout(const ViewFrame& frame) {
  ViewNode::of(*this).setSize(frame.size());
  view().setAnchor({0, 0}).setPosition(0, 0).setSize(frame.size());
  if (_popupsAlone) _popupsAlone->adjustLayout(frame);
  for (const auto& entry : _stack) {
    entry->view->adjustLayout(frame);
    entry->popups.adjustLayout(frame);
  }
}

ViewFrame QelSceneMediator::getFullScreenFrame() const {
  const Stage& stage = client().stage();
  const Size screen = stage.size();
  const Rect safe = stage.safeArea();
  return {{0, 0, screen.width, screen.height}, safe.x, screen.width - safe.right(), screen.height - safe.top()};
}

// --- the stack

void QelSceneMediator::switchView(Route route) { open(ViewWish::Kind::Switch, std::move(route)); }

void QelSceneMediator::pushView(Route route) { open(ViewWish::Kind::Push, std::move(route)); }

void QelSceneMediator::open(ViewWish::Kind way, Route route) {
  if (client().views().require(route.view).kind != ViewKind::Popup)
    return addWish({.kind = way, .route = std::move(route)});
  if (_stack.empty() && settled()) onEmpty();
  showPopup(std::move(route));
}

void QelSceneMediator::popView(QelAreaViewMediator& view, Payload result) {
  if (&view == topView()) return addWish({.kind = ViewWish::Kind::Pop, .leaving = &view, .result = std::move(result)});
  if (const auto place = placeIn(_stack, &view)) drop(*place);
}

void QelSceneMediator::showPopup(Route route, std::function<void(const Payload&)> closed, const PopupOptions& options) {
  client().views().require(route.view);
  if (options.overAll) {
    client().alerts().addPopupView(route, std::move(closed), options);
    return;
  }
  ViewWish wish{
      .kind = ViewWish::Kind::Popup, .route = std::move(route), .closed = std::move(closed), .options = options};
  if (_moving || _leaving) return _waiting.push_back(std::move(wish));
  openPopup(wish);
}

/// For an exception while a view is opened. If a link has opened it, or the way back after a fight, it may lack its
/// data, and simply doesn't open. Any other is a mistake of ours and is thrown on.
void QelSceneMediator::handleOpenError(const Route& route, const std::exception& error) {
  if (route.payload.link().isNull()) throw;
  Log("view").warn("A link to {} makes no sense: {}", route.view, error.what());
  // Without a view type, the route is the way back after a fight and no link that the player has tapped.
  if (!route.viewType.empty()) showTip(text("Link_Unknown"));
}

void QelSceneMediator::openPopup(const ViewWish& wish) {
  try {
    popups().addPopupView(wish.route, wish.closed, wish.options);
  } catch (const std::exception& error) {
    handleOpenError(wish.route, error);
  }
}

void QelSceneMediator::addWish(ViewWish wish) {
  if (wish.kind == ViewWish::Kind::Popup) return showPopup(std::move(wish.route), std::move(wish.closed), wish.options);
  _waiting.push_back(std::move(wish));
  if (!_leaving && !std::exchange(_moving, true)) carryOutNext();
}

/// Carries out waiting changes: popups at once, views behind closed curtains. Each change of views ends with
/// carryOutNext().
void QelSceneMediator::carryOutNext() {
  const auto take = [this] {
    ViewWish wish = std::move(_waiting.front());
    _waiting.erase(_waiting.begin());
    return wish;
  };
  while (!_leaving && !_waiting.empty() && _waiting.front().kind == ViewWish::Kind::Popup) openPopup(take());
  if (_leaving || _waiting.empty()) {
    _moving = false;
    return;
  }
  // A finger that is still down meant what is about to go.
  client().stage().cancelTouches();
  if (_waiting.front().kind != ViewWish::Kind::Push) ScrollView::stopAllIn(view());
  client().curtains().close(bind([this, take] {
    if (!_leaving) carryOut(take());
  }));
}

void QelSceneMediator::carryOut(const ViewWish& wish) {
  switch (wish.kind) {
    case ViewWish::Kind::Switch:
      if (!_stack.empty()) drop(_stack.size() - 1);
      return buildView(wish.route);
    case ViewWish::Kind::Push:
      if (!_stack.empty()) {
        Entry& top = *_stack.back();
        top.view->willBeCovered();
        ViewNode::of(*top.view).setVisible(false);
        top.popups.setVisible(false);
      }
      return buildView(wish.route);
    default:
      if (const auto place = placeIn(_stack, wish.leaving)) {
        // True if another view was opened above the leaving one meanwhile.
        const bool covered = *place + 1 < _stack.size();
        drop(*place);
        if (!covered) _stack.empty() ? onEmpty() : uncover(wish.result);
        // Back at the first view, the pictures of all others can go.
        if (_stack.size() == 1) client().stage().atFrameEnd([] { Pictures::freeUnused(); });
      }
      openCurtains();
      carryOutNext();
  }
}

/// Opens the curtains, unless more views are about to change behind them.
void QelSceneMediator::openCurtains() {
  const bool more =
      std::ranges::any_of(_waiting, [](const ViewWish& wish) { return wish.kind != ViewWish::Kind::Popup; });
  if (more || _leaving) return;
  client().stage().protect(client().stage().root());
  client().curtains().open();
}

void QelSceneMediator::leave() {
  if (std::exchange(_leaving, true)) return;
  ScrollView::stopAllIn(view());
  std::erase_if(_waiting, [](const ViewWish& wish) { return wish.kind != ViewWish::Kind::Popup; });
}

std::vector<ViewWish> QelSceneMediator::takeWishes() {
  leave();
  std::erase_if(_waiting, [](const ViewWish& wish) { return wish.kind == ViewWish::Kind::Pop; });
  return std::move(_waiting);
}

void QelSceneMediator::buildView(const Route& route) {
  const ViewInfo& info = client().views().require(route.view);
  if (info.kind != ViewKind::Area) throw std::logic_error(info.name + " is no full view");
  const int z = static_cast<int>(_stack.size()) * 2;
  ViewNode& node = ViewNode::make(client(), info, view(), z);
  auto& shown = static_cast<QelAreaViewMediator&>(node.mediator());
  _stack.push_back(std::make_unique<Entry>(shown, client(), view(), z + 1));
  shown.onRegister();
  shown.adjustLayout(getFullScreenFrame());
  try {
    info.enter(shown, route.payload);
  } catch (const std::exception& error) {
    handleOpenError(route, error);
    drop(_stack.size() - 1);
    _stack.empty() ? onEmpty() : uncover({});
    openCurtains();
    return carryOutNext();
  }
  shown.addBackdrop();
  playMusic();
  shown.launch(shown.bind([this, &shown] {
    openCurtains();
    shown.didFinishLaunching();
    dispatch(EVT_VIEW_SHOWN, {shown.getViewName(), false});
    carryOutNext();
  }));
}

void QelSceneMediator::uncover(const Payload& result) {
  Entry& top = *_stack.back();
  ViewNode::of(*top.view).setVisible(true);
  top.popups.setVisible(true);
  top.view->resumeWithData(result);
  if (QelPopupViewMediator* popup = top.popups.top()) popup->resumeWithData(result);
  playMusic();
  dispatch(EVT_VIEW_SHOWN, {top.view->getViewName(), true});
}

void QelSceneMediator::drop(std::size_t place) {
  const std::unique_ptr<Entry> entry = std::move(_stack[place]);
  _stack.erase(_stack.begin() + static_cast<std::ptrdiff_t>(place));
  const double stay = floorFixed(client().clock().seconds() - entry->since);
  if (stay < kLongestStay && world().get<GameConfigs>().has("vynLoggerEnable"))
    get<StatisticSystem>().record(
        LogType::kViewStay, Value::map({{"type", "viewstay"}, {"view", entry->view->getViewName()}, {"t", stay}}));
  entry->popups.end();
  ViewNode::of(*entry->view).end();
}

QelAreaViewMediator* QelSceneMediator::getViewAtIndex(std::size_t index) const {
  return index >= 1 && index <= _stack.size() ? _stack[index - 1]->view : nullptr;
}

std::string QelSceneMediator::getTopViewName() const { return _stack.empty() ? "" : topView()->getViewName(); }

PopupViewGroup& QelSceneMediator::popups() {
  if (!_stack.empty()) return _stack.back()->popups;
  if (!_popupsAlone) _popupsAlone = std::make_unique<PopupViewGroup>(client(), view(), 1000);
  return *_popupsAlone;
}

// --- music

std::string QelSceneMediator::getCurrentMusicId() const {
  for (std::size_t place = _stack.size(); place > 0; --place) {
    std::string music = _stack[place - 1]->view->getMusicId();
    if (!music.empty()) return music;
  }
  return getDefaultMusicId();
}

void QelSceneMediator::playMusic() {
  const std::string music = getCurrentMusicId();
  if (!music.empty()) get<Audio>().playMusic(music);
}

}  // namespace qel
