/*
 * Runs the sign-in popup. Once it has slid in, it requests today's reward; the answer comes back
 * as an event, which plays the opening of the window, redraws everything and then either requests
 * the members' second reward or offers the poster and the scratch card. The second reward comes
 * through the same event, so the animation plays again for members. Each method takes a new
 * MonthSign, because the player's data change in between.
 */
#include "qel/gameplay/monthsign/view/MonthSignInMediator.h"

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Hold.h"
#include "engine/LayoutRules.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/monthsign/view/ScratchCardWidget.h"
#include "qel/gameplay/recharge/api.h"
#include "qel/gameplay/share/api.h"

namespace qel {

namespace {
// Behind lit windows
constexpr int kPeople = 5;
// The present rises in the first half of this time and fades in the second. openTodaysWindow waits
// just as long before it resets the present.
constexpr float kOpening = 0.8f;
}  // namespace

void MonthSignInMediator::enterWithData(const OpenMonthSignIn& data) {
  _closeFunc = data.closeFunc;
  const MonthSign house = _system.getMonthSignModel();
  setText("title", text("Collect_Month_" + std::to_string(house.getMonth())));
  Node& windows = child("scenery.house.windows");
  // The number of windows is fixed here for as long as the popup is open. Window n is stored at
  // index n - 1, on which showWindow relies.
  for (int window = 1; window <= static_cast<int>(house.getRewardList().size()); ++window) {
    _windows.push_back(&windows.add(child("day").clone()).setVisible(true));
    _windows.back()->setName("day" + std::to_string(window));
    onTap(*_windows.back(), [this, window] { tapWindow(window); });
    keep(onHold(_windows.back()->child("double"), [this, window] { tellDouble(window); }));
  }
  // A tap beside the house leaves it, one on its walls only stirs the cat.
  onTap("scenery.house", [this] {
    Node& cat = child("scenery.house.doorstep.blot");
    // Further taps are ignored while the cat still moves, so the movements don't pile up.
    if (!cat.hasActions()) cat.run(rock(3, 6));
  });
  if (const std::string hero = house.getPortraitId(); !hero.empty()) {
    Node& guest = child("scenery.house.doorstep.guest");
    // The figure takes no touches itself, so that taps reach the guest node, which opens the hero.
    guest.make<Figure>(hero, 0.81f).setTouchable(false).setPosition(guest.size().width / 2, 0);
    onTap(guest, [this, hero] { popup(kNewHeroView, {.heroId = hero}); });
  }
  // Without a card, _card stays null, the card's nodes are hidden, and the steps move to another
  // place.
  if (ScratchCardWidget::isOffered(client())) {
    _card = &bindWidget<ScratchCardWidget>("scenery");
  } else {
    for (const char* path : {"scenery.fortune", "scenery.auto"}) child(path).setVisible(false);
    placeAt(child("scenery.steps"), {920, 424});
  }
  // Taps on the button lead to takeStep whether it is enabled or refuses them; takeStep itself
  // tells the two cases apart.
  onTap("scenery.steps.btn_get", &MonthSignInMediator::takeStep);
  // To say what is missing.
  keep(view().child<Button>("scenery.steps.btn_get").refused().connect([this] { takeStep(); }));
  onTap("btn_close", &MonthSignInMediator::onTouchMaskLayer);
  mapEvent(EVT_MONTHSIGNIN_RECEIVE_REWARD_SUC, [this](const WindowOpened&) { openTodaysWindow(); });
  // A new day closes the popup even while the scratch card is busy, unlike the player's own ways
  // out.
  mapEvent(EVT_MONTHSIGNIN_RESET_DONE, [this](const None&) { close(); });
  refresh();
  get<EventPointsSystem>().showEventPoints(*this, kMonthSignInView.name);
}

// The close button comes here too, so neither way interrupts a busy scratch card.
void MonthSignInMediator::onTouchMaskLayer() {
  if (!_card || !_card->isBusy()) close();
}

void MonthSignInMediator::didFinishEnterTransition() {
  // A popup opened again on the same day requests nothing here.
  if (!_system.getMonthSignModel().isSignedToday()) _system.requestGetDailyReward();
}

void MonthSignInMediator::didFinishExitTransition() {
  if (_closeFunc) _closeFunc();
}

// A player who comes back as a new member gets today's second reward at once. For others there is
// none, and no request is sent.
void MonthSignInMediator::resumeWithData(const Payload&) { _system.receiveVipReward(); }

void MonthSignInMediator::refresh() {
  for (int window = 1; window <= static_cast<int>(_windows.size()); ++window) showWindow(window);
  setText("count", text("QianDao_Evenings", Value::map({{"num", _system.getMonthSignModel().getMonthSignInSum()}})));
  showSteps();
}

Rewards MonthSignInMediator::insideOf(int window) const {
  return world().get<RewardSystem>().getContent(_system.getMonthSignModel().getReward(window));
}

void MonthSignInMediator::showWindow(int window) {
  const MonthSign house = _system.getMonthSignModel();
  Node& node = *_windows[static_cast<std::size_t>(window - 1)];
  const int record = house.getMonthRecordByIndex(window);
  // Today's window counts as open until it is empty: with record 0 it waits for the sign-in, with
  // 1 for the second reward. Past windows are lit even if their record is still 1, because a
  // second reward can only be had on its own day.
  const bool open = record < 2 && window == house.getCurSignInDay();
  const bool lit = record != 0 && !open;
  const Rewards inside = insideOf(window);
  node.child("glow").setVisible(open);
  node.child("today").setVisible(open);
  node.child("dark").setVisible(!open && !lit);
  // One of the five people stands in each lit window. Windows 1 to 5 show persons 3, 5, 2, 4 and
  // 1, and then it repeats, so neighbours in the count differ.
  for (int person = 1; person <= kPeople; ++person)
    node.child("lit" + std::to_string(person)).setVisible(lit && person == window * 2 % kPeople + 1);
  node.child("double").setVisible(house.isMemberDouble(window) && !lit);
  node.child("goods").setVisible(!lit);
  node.child("count").setVisible(!lit);
  // A window beyond the present month's rewards has nothing to draw, and inside[0] would not
  // exist.
  if (inside.empty()) return;
  node.child<Sprite>("goods").setPicture(get<IconFactory>().createPic(inside[0].code));
  node.child("goods").setOpacity(open ? 255 : 170);
  node.child<Label>("count").setText(GameStyle::amountText(inside[0].amount));
}

void MonthSignInMediator::showSteps() {
  const MonthSign house = _system.getMonthSignModel();
  const auto step = house.getAccRewardInfo();
  child("scenery.steps").setVisible(step.has_value());
  if (!step) return;
  // With 5 days counted and a step at 7, two are missing: the label says 5/7 and the button is
  // disabled. Zero or less means that the reward can be taken.
  const int missing = step->days - house.getSignInSum();
  setText("scenery.steps.sum", text("QianDao_Evenings", Value::map({{"num", house.getSignInSum()}})));
  setText("scenery.steps.next", std::to_string(house.getSignInSum()) + "/" + std::to_string(step->days));
  auto& button = view().child<Button>("scenery.steps.btn_get");
  button.setText(missing > 0 ? text("QianDao_Text3", Value::map({{"day", missing}})) : text("Common_Receive"));
  button.setEnabled(missing <= 0);
  child("scenery.steps.btn_get.redpoint").setVisible(missing <= 0);
  Node& rewards = child("scenery.steps.rewards");
  // This runs at each refresh, so the old icons must go first, or the new ones would be added to
  // them.
  rewards.removeChildren();
  get<IconFactory>().fill(rewards, world().get<RewardSystem>().getContent(step->reward), {.size = 72});
}

/// Today's opens a second time for members, and leads others to where one becomes a member; the rest tell what they
/// hold.
void MonthSignInMediator::tapWindow(int window) {
  const MonthSign house = _system.getMonthSignModel();
  const int record = house.getMonthRecordByIndex(window);
  // Windows of other days, and today's when it is empty, only show their first reward.
  if (window != house.getCurSignInDay() || record == 2) {
    if (const Rewards inside = insideOf(window); !inside.empty()) popup(kItemTipsView, inside[0]);
    return;
  }
  const bool member = get<RechargeAndVipSystem>().getMember().isActive();
  // Record 0 is the first opening, free for everyone. At 1, a member requests the second reward
  // with the same call, and others are shown the membership.
  record == 0 || member ? _system.requestGetDailyReward() : _system.showMembers();
}

/// Who rests a finger on the mark of a double window wants to know what it means.
void MonthSignInMediator::tellDouble(int window) {
  const Rewards inside = insideOf(window);
  popup(kMonthSignInRecTipsView, inside.empty() ? Reward() : inside[0]);
}

void MonthSignInMediator::openTodaysWindow() {
  // The player's data already count the new sign-in, so today's number is that of the window just
  // opened. If the month has changed to a longer one, there may be no such window here.
  const auto today = static_cast<std::size_t>(_system.getMonthSignModel().getCurSignInDay() - 1);
  if (today >= _windows.size()) return;
  Node& window = *_windows[today];
  // The present flies out of the open shutters, and then the light is on.
  Node& present = window.child("goods");
  // The move is relative and the node is used again for the second reward, so its place has to be
  // restored, or it would start 46 higher each time. The faded opacity is set anew by showWindow.
  const Vec2 before = present.position();
  present.run(sequence({together({moveBy(kOpening / 2, {0, 46}).eased(Ease::outBack), scaleTo(kOpening / 2, 1.5f)}),
                        fadeTo(kOpening / 2, 0)}));
  after(kOpening, [this, &present, before] {
    present.setPosition(before).setScale(1);
    refresh();
    // Members find a second one there.
    if (_system.receiveVipReward()) return;
    offerPoster();
    if (_card) _card->wipeByItself();
  });
}

void MonthSignInMediator::offerPoster() {
  const MonthSign house = _system.getMonthSignModel();
  // The constant lists numbers of sign-ins, not dates: a 7 means the seventh window, whatever the
  // day of the month.
  for (const Value& evening : world().config().constant("CheckInShare").items())
    if (evening.integer() == house.getCurSignInDay())
      popup(kShareMonthSignInView,
            {.shareId = ShareId::kMonthSignIn, .heroId = house.getPortraitId(), .number = house.getCurSignInDay()});
}

void MonthSignInMediator::takeStep() {
  const MonthSign house = _system.getMonthSignModel();
  const auto step = house.getAccRewardInfo();
  if (!step) return;
  // The disabled button leads here as well, and the player learns how many days are missing.
  if (house.getSignInSum() < step->days)
    return showTip(text("QianDao_Text5", Value::map({{"num", step->days - house.getSignInSum()}})));
  _system.requestGetAccReward(step->days, bind([this](const Rewards& rewards) {
                                // The steps are drawn from the present data before the reward
                                // popup covers them.
                                showSteps();
                                popup(kGetRewardView, {.rewards = rewards});
                              }));
}

}  // namespace qel
