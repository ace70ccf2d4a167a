#pragma once

#include "engine/Stage.h"
#include "qel/base/BaseViewMediator.h"

namespace qel {

class PopupViewGroup;

/// How a popup is shown; the defaults fit nearly all.
struct PopupOptions {
  ViewTransitionType transition = ViewTransitionType::kPopupEnter;
  // 0 to 255; a clear mask still catches taps.
  float maskOpacity = 160;
  Color maskColor = Color::hex(0x0E0B2B);
  /// A picture behind the popup and those above it.
  std::string background;
  enum class Adaption { None, Stretch, Cover, Fit } adaption = Adaption::Cover;
  /// For PopupViewGroup::isCoveringFullScreen(): the popup leaves nothing below it visible.
  bool fullScreen = false;
  /// For what holds up the whole game, such as a lost connection: it lies over everything, also over closed curtains,
  /// and stays when the view or scene below it changes.
  bool overAll = false;
};

/// Base of popups:
///
///   /// Offers stamina for diamonds.
///   class BuyEnergyMediator : public QelPopupViewMediator {
///    public:
///     using QelPopupViewMediator::QelPopupViewMediator;
///
///     void enterWithData(const BuyEnergy& data) {
///       _amount = data.amount;
///       onTap("main.btn_buy", &BuyEnergyMediator::onClickBuy);
///       mapEvent(EVT_PLAYER_SYNCHRONIZED, &BuyEnergyMediator::refresh);
///       refresh();
///     }
///
///    private:
///     void refresh() { setText("main.count", numberText(_amount)); }
///     void onClickBuy() {
///       _bag.requestBuyEnergy(_amount, bind([this] { close(); }));
///     }
///
///     BagSystem& _bag = get<BagSystem>();
///     int _amount = 0;
///   };
///
/// and in feature.cpp, with data that a test can open it with:
///
///   client.views().add<BuyEnergyMediator>(kBuyEnergyView, "asset/ui/BuyEnergyView.csb", {.amount = 60});
///
/// A button named "btn_close" closes the popup by itself.
class QelPopupViewMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;

  using Answer = None;
  /// Ends the popup; whoever opened it gets the defaults for an answer.
  void close() { close(Payload()); }

  /// A tap beside the popup. An empty override keeps the popup open.
  virtual void onTouchMaskLayer() { close(); }
  /// The Back key. By default it does what a tap beside the popup does. A popup that ignores such taps may close here.
  virtual void onBack() { onTouchMaskLayer(); }
  /// The last chance to change the answer.
  virtual void willBeClosed(Payload& /*answer*/) {}
  virtual void didFinishEnterTransition() {}
  virtual void didFinishExitTransition() {}
  /// A view that was pushed above this popup is gone again.
  virtual void resumeWithData(const Payload& /*result*/) {}

 protected:
  /// Call this when the popup suddenly shows something else: taps that were meant for what it showed before are
  /// ignored.
  void protect();
  void close(Payload answer);

 private:
  friend class PopupViewGroup;
  PopupViewGroup* _group = nullptr;
  std::function<void(const Payload&)> _closed;
};

/// Base of popups that answer, with what their view's key names:
///
///   class SellMediator : public AnsweringPopup<Sold> { ... close({.count = 3}); }
template <class AnswerType>
class AnsweringPopup : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  using Answer = AnswerType;
  using QelPopupViewMediator::close;
  void close(Answer answer) { QelPopupViewMediator::close(Payload::of(std::move(answer))); }
};

}  // namespace qel
