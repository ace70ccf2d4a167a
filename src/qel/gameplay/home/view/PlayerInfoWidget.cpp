/*
 * Fills the player's panel and connects its taps and red points. The constructor creates the head
 * widget, registers the handlers and then calls updateView() once. The same method runs again at
 * EVT_PLAYER_SYNCHRONIZED, so it sets each part anew from the player's present data and may run
 * any number of times. A tap on the member button goes through openMember(), which also stores
 * when the player looked.
 */
#include "qel/gameplay/home/view/PlayerInfoWidget.h"

#include "engine/Note.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/Events.h"
#include "qel/base/StatisticSystem.h"
#include "qel/base/TapSound.h"
#include "qel/gameplay/common/CampCrest.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/recharge/api.h"
#include "qel/gameplay/setting/api.h"

namespace qel {

PlayerInfoWidget::PlayerInfoWidget(Client& client, Node& view)
    : BaseWidget(client, view), _head(addWidget<PlayerHeadWidget>(child("head_icon"))) {
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &PlayerInfoWidget::updateView);
  for (Node* door : {&view, &child("member")}) Note<TapSound>::on(*door).value = {"Se_Click_Open_1"};
  onTap(view, [this] {
    get<StatisticSystem>().send("playerhead_click", "clickpoint");
    popup(kSettingView);
  });
  onTap("combat", [this] { showTip(text("Main_12Power_Tips"), 2.5f); });
  setClickEnv("home.head", view);
  onTap("member", &PlayerInfoWidget::openMember);
  // Either condition alone shows the point. The callback sets the visibility itself, unlike the
  // one for redPoint() below, which returns whether there is news.
  badge(child("member.redpoint"), [this] {
    const auto& till = get<RechargeAndVipSystem>();
    child("member.redpoint").setVisible(till.hasMemberRedPoint() || till.isMemberEntranceHasRedPoint());
  });
  // The point stays from the unlocking of "ChangeName" until a value is stored under that key.
  redPoint(view, [this] {
    return SystemKeeper(world()).isUnlock("ChangeName") &&
           !get<CustomDataSystem>().has(PrefixType::kGlobal, "ChangeName");
  });
  updateView();
}

void PlayerInfoWidget::openMember() {
  // While the function is locked, only the tip appears, and the return keeps the visit from being
  // stored.
  if (const auto unlock = SystemKeeper(world()).isUnlock("Charge_System"); !unlock) return showTip(unlock.tip);
  push(kRechargeMainView, {.tabType = RechargeTab::kMember, .from = {}});
  // Stored before the event is dispatched, so that handlers of the event already find the new
  // time.
  get<CustomDataSystem>().setValue(PrefixType::kGlobal, "MemberShowRedTime", world().get<TimeUtil>().now());
  dispatch(EVT_REDPOINT_REFRESH);
}

void PlayerInfoWidget::updateView() {
  const Player& player = world().get<Player>();
  setText("name_text", player.getNickName());
  _head.refresh({.id = player.getHeadId(), .frameId = player.getHeadFrame(), .level = player.getLevel()});
  const double needed = static_cast<double>(player.getNeedExp());
  // 30 of 120 points give 25 percent. If no experience is needed, the bar is full, which also
  // avoids a division by zero.
  view().child<Bar>("expbar").setPercent(
      needed > 0 ? static_cast<float>(100.0 * static_cast<double>(player.getExp()) / needed) : 100);
  setText("combat.number", GameStyle::amountText(static_cast<std::int64_t>(CombatSystem(world()).topHeroesCombat())));
  const SystemKeeper keeper(world());
  // Both functions must be unlocked, because the member page is a tab of the recharge view.
  child("member").setVisible(keeper.isUnlock("Charge_System") && keeper.isUnlock("Member_System"));
  child("member.icon").setGray(!get<RechargeAndVipSystem>().getMember().isActive());
  Node& camp = child("camp_sign");
  camp.setVisible(!player.getGroupId().empty());
  // Without a group there is no crest to look up, so the picture is set only while the sign is
  // visible.
  if (camp.visible()) view().child<Sprite>("camp_sign").setPicture(Pictures::icon(campCrest(player.getGroupId()), 24));
}

}  // namespace qel
