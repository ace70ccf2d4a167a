#include "engine/Stage.h"
#include "legs/TimeUtil.h"
#include "protocol/monthsign.h"
#include "qel/base/Events.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/common/DailySilence.h"
#include "qel/gameplay/common/RewardWords.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/guide/Quiet.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/monthsign/api.h"
#include "qel/gameplay/recharge/api.h"

namespace qel {

using namespace protocol::monthsign;

namespace {
constexpr const char* kSeen = "_monthSignIn";
// Seconds for which the home screen must be quiet before the popup opens, because posters, tutorials and the results of
// late fights come first. The time is short after other screens: there the player soon taps the next entrance, and
// would hit the popup instead.
constexpr float kQuietTime = 1, kShortQuietTime = 0.2f;
}  // namespace

MonthSignInSystem::MonthSignInSystem(Client& client) : Service(client) {
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &MonthSignInSystem::followDays);
  mapEvent<ViewShown>(EVT_VIEW_SHOWN, [this](const ViewShown& shown) {
    _waiting = {};
    if (shown.view != kHomeView.name) return;
    const float quietTime = std::exchange(_hasArrived, true) ? kShortQuietTime : kQuietTime;
    if (isDue())
      _waiting = this->client().stage().scheduler().every(0, [this, quietTime, quiet = 0.0f](float seconds) mutable {
        quiet = isHomeQuiet() ? quiet + seconds : 0;
        if (quiet >= quietTime) openByItself();
      });
  });
}

void MonthSignInSystem::followDays() {
  const auto& time = world().get<TimeUtil>();
  const std::int64_t before = std::exchange(_day, time.now());
  if (before == 0 || time.isSameDay(before, _day)) return;
  // The event comes also without an answer, because an open popup would still show the day before.
  send(kEnterSignIn, {}, bind([this](const Value&) { dispatch(EVT_MONTHSIGNIN_RESET_DONE); }),
       bind([this] { dispatch(EVT_MONTHSIGNIN_RESET_DONE); }), Waiting::Hidden);
}

bool MonthSignInSystem::isDue() const {
  return !world().get<Player>().isNew() && SystemKeeper(world()).isUnlock("Activity") &&
         !getMonthSignModel().isSignedToday() && !hasSeenToday(client(), kSeen);
}

void MonthSignInSystem::setSeenToday() { markSeenToday(client(), kSeen); }

bool MonthSignInSystem::isHomeQuiet() const {
  return isQuiet(client()) && client().scene().getTopViewName() == kHomeView.name;
}

void MonthSignInSystem::openByItself() {
  _waiting = {};
  if (!isDue()) return;
  setSeenToday();
  popup(kMonthSignInView);
}

void MonthSignInSystem::requestGetDailyReward() {
  const char* words = getMonthSignModel().isSignedToday() ? "QianDao_TonightAgain" : "QianDao_Tonight";
  ask(kGetDailyReward, {}, [this, words](const SignInReward& present) {
    const Rewards rewards = present.rewards.read();
    // The system tells the reward, because the player may have closed the popup already.
    tellGoods(*this, words, rewards);
    dispatch(EVT_MONTHSIGNIN_RECEIVE_REWARD_SUC, {rewards});
  });
}

void MonthSignInSystem::requestGetAccReward(int days, std::function<void(const Rewards&)> callback) {
  ask(kGetAccReward, {days},
      [callback = std::move(callback)](const SignInReward& present) { callback(present.rewards.read()); });
}

bool MonthSignInSystem::receiveVipReward() {
  const bool waits = getMonthSignModel().hasSecondReward();
  if (waits) requestGetDailyReward();
  return waits;
}

void MonthSignInSystem::showMembers() const {
  if (const auto open = SystemKeeper(world()).isUnlock("Member_System"); !open) return showTip(open.tip);
  get<RechargeAndVipSystem>().enter({.tabType = RechargeTab::kMember, .from = "monthSignIn"});
}

}  // namespace qel
