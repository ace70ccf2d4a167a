/*
 * Fills the membership page and keeps it current. setupView builds a row for each privilege and
 * wires the buttons once; refresh then rewrites the countdown, the price and the state of the
 * gift. It runs at the end of setupView, once a second and on EVT_REFRESH_MONTHCARD. The page
 * keeps no copy of the membership: every pass reads the PrivilegeModel again. timeLeftText is a
 * free function, because other views with a countdown use it too.
 */
#include "qel/gameplay/recharge/view/RechargeMemberMediator.h"

#include <cmath>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/gameplay/recharge/view/RechargeViews.h"

namespace qel {

// Each branch gives the whole larger unit and then the remainder in the next one. 180720 seconds
// are below three days, so they become 180720 / 3600 = 50 h, and the remaining 720 seconds become
// 12 min.
std::string timeLeftText(const Actor& who, double seconds) {
  const auto words = [&who](const char* key, const char* name, double number) {
    return who.text(key, Value::map({{name, floorFixed(number)}}));
  };
  constexpr double kHour = 3600, kDay = TimeUtil::kDaySeconds;
  // The comparison is strict: exactly three days still read as 72 h 0 min, just as exactly one
  // hour reads as 60 min 0 sec below.
  if (seconds > 3 * kDay)
    return words("Mail_Time_1", "day", seconds / kDay) + " " +
           words("Mail_Time_2", "hour", std::fmod(seconds, kDay) / kHour);
  if (seconds > kHour)
    return words("Mail_Time_2", "hour", seconds / kHour) + " " +
           words("Mail_Time_3", "min", std::fmod(seconds, kHour) / 60);
  return words("Mail_Time_3", "min", seconds / 60) + " " + words("Mail_Time_4", "sec", std::fmod(seconds, 60));
}

void RechargeMemberMediator::setupView() {
  const PrivilegeModel& member = _system.getMember();
  for (const PrivilegeModel::Row& row : member.getPrivilegeList()) {
    Node& node = child("main.rows").add(child("privilege").clone());
    node.setVisible(true);
    node.child<Label>("desc").setText(text(row.desc));
    node.child<Sprite>("icon").setPicture(row.icon);
    node.child("more").setVisible(row.type != PrivilegeType::kText);
    // Rows that are only text get no tap handler, in line with the hidden "more" mark.
    if (row.type == PrivilegeType::kText) continue;
    const bool frame = row.type == PrivilegeType::kFrame;
    // Either frameId or rewardId is left empty, and the popup adds a head frame only if frameId is
    // set.
    const ShowPrivilege show{.title = frame ? "Member_UI14" : "Member_UI12",
                             .tips = row.tips,
                             .rewardId = frame ? "" : member.getDailyReward(),
                             .frameId = frame ? world().config().constant("MemberFrameId").text() : ""};
    // The handler holds its own copy of `show`, which ends with this pass of the loop.
    onTap(node, [this, show] { popup(kRechargeMemberPopView, show); });
  }
  onTap("main.side.gift", &RechargeMemberMediator::onClickGift);
  onTap("main.side.btn_buy", [this] { _system.buy(_system.getMember().getConfigId()); });
  onTap("main.side.btn_subscribe", [this] { popup(kRechargeSubscribeView); });
  showWhileHeld("main.btn_info", "main.rules");
  mapEvent(EVT_REFRESH_MONTHCARD, &RechargeMemberMediator::refresh);
  // Without this timer the countdown would stand still between two events.
  every(1, [this] { refresh(); });
  refresh();
  get<EventPointsSystem>().showEventPoints(*this, kRechargeMemberView.name);
}

void RechargeMemberMediator::refresh() {
  const PrivilegeModel& member = _system.getMember();
  const auto status = member.getRewardStatus();
  // Both times are in milliseconds. 90500 ms left give 90.5 seconds, shown as 1 min 30 sec.
  const double left = static_cast<double>(member.getEndTime() - world().serverMillis()) / 1000;
  child("main.side.time").setVisible(left > 0);
  // The text is only made for a positive rest, so timeLeftText gets no negative number from here.
  if (left > 0) setText("main.side.time", text("Member_Left", Value::map({{"time", timeLeftText(*this, left)}})));
  child("main.side.btn_buy").setVisible(member.mayBuy());
  child("main.side.mark").setVisible(!member.mayBuy());
  setText("main.side.btn_buy", text(member.isActive() ? "Member_UI8" : "Member_UI7",
                                    Value::map({{"price", _system.priceText(member.getPrice())}})));
  _system.markPrice(view().child<Button>("main.side.btn_buy").caption(), member.getPrice());
  child("main.side.gift.redpoint").setVisible(status == PrivilegeRewardStatus::kCanGet);
  child("main.side.gift.done").setVisible(status == PrivilegeRewardStatus::kHasGot);
  child("main.side.gift.icon").setOpacity(status == PrivilegeRewardStatus::kHasGot ? 110 : 255);
}

// A reward that is ready is requested at once; in any other state the tap only shows what the
// daily reward contains. The page isn't changed here: refresh picks up the new status.
void RechargeMemberMediator::onClickGift() {
  const PrivilegeModel& member = _system.getMember();
  if (member.getRewardStatus() == PrivilegeRewardStatus::kCanGet)
    return _system.requestGetPrivilegeReward(member.getType());
  popup(kRechargeMemberPopView,
        {.title = "Member_UI12", .tips = "Member_Tips1", .rewardId = member.getDailyReward(), .frameId = ""});
}

}  // namespace qel
