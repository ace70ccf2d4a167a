#include "legs/TimeUtil.h"
#include "protocol/monthsign.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/monthsign/api.h"
#include "qel/gameplay/recharge/api.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

using namespace protocol::monthsign;

MonthSignInSystem::MonthSignInSystem(Client& client) : Service(client) {
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &MonthSignInSystem::followDays);
  mapEvent<ViewShown>(EVT_VIEW_SHOWN, [this](const ViewShown& shown) {
    if (shown.view == kHomeView.name) openByItself();
  });
}

void MonthSignInSystem::followDays() {
  const auto& time = world().get<TimeUtil>();
  const std::int64_t before = std::exchange(_day, time.now());
  if (before == 0 || time.isSameDay(before, _day)) return;
  send(kEnterSignIn, Value::map(), bind([this](const Value&) { dispatch(EVT_MONTHSIGNIN_RESET_DONE); }), {},
       Waiting::Hidden);
}

void MonthSignInSystem::openByItself() {
  const auto& time = world().get<TimeUtil>();
  const std::string key = client().roleId() + "_monthSignIn";
  if (client().scene().popups().getViewCount() > 0 || world().get<Player>().isNew() ||
      !SystemKeeper(world()).isUnlock("Activity") || getMonthSignModel().isSignedToday() ||
      time.isSameDay(client().storage().integer(key), time.now()))
    return;
  client().storage().set(key, static_cast<int>(time.now()));
  popup(kMonthSignInView);
}

void MonthSignInSystem::requestGetDailyReward() {
  send(kGetDailyReward, Value::map(), [this](const Value& answer) {
    if (succeeded(answer))
      dispatch(EVT_MONTHSIGNIN_RECEIVE_REWARD_SUC, {readFields<Rewards>(answer["data"]["rewards"])});
  });
}

void MonthSignInSystem::requestGetAccReward(int days, std::function<void(const Rewards&)> callback) {
  send(kGetAccReward, Value::map({{"days", days}}), [callback = std::move(callback)](const Value& answer) {
    if (succeeded(answer)) callback(readFields<Rewards>(answer["data"]["rewards"]));
  });
}

void MonthSignInSystem::receiveVipReward() {
  const MonthSign house = getMonthSignModel();
  if (house.isSignedToday() && house.getMonthRecordByIndex(house.getCurSignInDay()) == 1 &&
      get<RechargeAndVipSystem>().getMember().isActive())
    requestGetDailyReward();
}

}  // namespace qel
