// Signing in: each month has a house with a window for each day, and there are steps with rewards for many days.
#include "protocol/monthsign.h"

#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/monthsign/model/MonthSign.h"
#include "qel/gameplay/recharge/model/RechargeAndVipModel.h"
#include "server/core/Goods.h"
#include "server/core/Lived.h"

namespace qel {
namespace {

using namespace protocol::monthsign;
namespace codes = protocol::develop;

/// A secret: which windows of earlier months were open when the player left them.
constexpr const char* kEarlierMonths = "monthsign.left";
/// A secret: the days on which a window was opened, because the clock may come back to one.
constexpr const char* kSignInDays = "monthsign.evenings";

/// Begins a month with all windows closed. When the clock was set back to a month that the player knows, its windows
/// are as he left them. The number of sign-ins that count for the step rewards goes on from month to month.
void beginMonth(PlayerData& player) {
  const MonthSign house(player.world());
  if (house.isBegun()) return;
  Value& left = player.secret(kEarlierMonths);
  const Value again = takeInterrupted(left, house.getFirstDay());
  const Value& records = player.at(kCheckin + "records");
  if (records.size() > 0) keepInterrupted(left, house.getKnownFirstDay(), records);
  player.set(kCheckin + "begins", house.getFirstDay());
  player.set(kCheckin + "records", again.isNull() ? Value::map() : again);
}

void beginDay(PlayerData& player) {
  beginMonth(player);
  const std::int64_t today = player.world().get<TimeUtil>().today();
  if (livedUpTo(std::as_const(player).secret(kSignInDays), today, 0) == today) player.set(kCheckin + "signed", today);
}

AnswerTo<SignInReward> openWindow(PlayerData& player) {
  if (const int code = refuseLocked(player, "Activity")) return code;
  beginDay(player);
  const MonthSign house(player.world());
  const int window = house.getCurSignInDay();
  const bool again = house.isSignedToday();
  if (window > static_cast<int>(house.getRewardList().size())) return codes::kNoTimesLeft;
  if (again && house.getMonthRecordByIndex(window) != 1) return codes::kAlreadyDone;
  if (again && !player.world().get<RechargeAndVipModel>().getMember().isActive()) return codes::kConditionMissing;

  const std::string reward = house.getRewardList()[static_cast<std::size_t>(window - 1)];
  const bool more = !again && house.isMemberDouble(window);
  player.set(kCheckin + "records." + std::to_string(window), more ? 1 : 2);
  if (!again) {
    const std::int64_t today = player.world().get<TimeUtil>().today();
    player.set(kCheckin + "signed", today);
    markLived(player.secret(kSignInDays), today);
    player.add(kCheckin + "sum", 1);
    player.did({DeedKind::kSignIn});
  }
  return SignInReward{give(player, reward)};
}

AnswerTo<SignInReward> takeStep(PlayerData& player, const Step& asked) {
  const auto step = MonthSign(player.world()).getAccRewardInfo();
  if (!step || asked.days != step->days) return codes::kBadRequest;
  if (MonthSign(player.world()).getSignInSum() < step->days) return codes::kConditionMissing;
  if (step->last) {
    player.set(kCheckin + "step", 0);
    player.add(kCheckin + "sum", -step->days);
  } else {
    player.add(kCheckin + "step", 1);
  }
  return SignInReward{give(player, step->reward)};
}

}  // namespace

namespace features {

void monthsign(Server& server) {
  server.onNewDay(beginDay);
  server.onLogin(beginDay);
  server.handle(kEnterSignIn, [](PlayerData& player) {
    beginDay(player);
    return 0;
  });
  server.handle(kGetDailyReward, openWindow);
  server.handle(kGetAccReward, takeStep);
}

}  // namespace features
}  // namespace qel
