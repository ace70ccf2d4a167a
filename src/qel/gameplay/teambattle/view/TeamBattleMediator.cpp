/*
 * Shows one of two pages, the choice of a rival or the preparation of the team, depending on
 * whether the player is in a team. refresh runs on entry and after each player synchronization,
 * and compares the membership with the last one it saw, so that joining and losing a team are each
 * handled once. Requests to join or leave only go out from here; the page changes when the team's
 * data does.
 */
#include "qel/gameplay/teambattle/view/TeamBattleMediator.h"

#include <utility>

#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/StatisticSystem.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/common/TextBoardView.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/teambattle/controller/TeamBattleSystem.h"

namespace qel {

void TeamBattleMediator::enterWithData(const OpenTeamBattle& data) {
  showTopInfo(*this, text("TeamBattle_Btn_Title"));
  onTap("more.btn_rule", [this] { popup(kStageElementBoardView, {text("TeamBattle_Btn_Title"), "TeamBattle_Rules"}); });
  onTap("more.btn_collect", [this] {
    get<StatisticSystem>().send("challange_teambattle_collect_click", "clickpoint");
    push(kTeamBattleCollectView);
  });
  if (SystemKeeper(world()).isUnlock("Chat_System"))
    showChatStrip(
        *this,
        {.channelId = ChannelId::kTeamBattleFilter, .tabType = ChatTabType::kTeam, .panelHeight2 = 64, .onTop = true});
  onTap("more.btn_leave", [this] { get<TeamBattleSystem>().requestLeaveTeam(); });
  redPoint("more.btn_collect", [this] { return get<TeamBattleSystem>().getTeamBattle().isCollectRewardToGet(); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &TeamBattleMediator::refresh);
  // Must be set before refresh, which may already use it. If the player isn't in a team yet, it
  // waits for the refresh after he has joined.
  _showsBuff = data.showBuff;
  refresh();
  if (!data.showTips.empty()) showTip(text(data.showTips));
  get<TeamBattleSystem>().requestJoin(data.teamId);
}

void TeamBattleMediator::didFinishLaunching() { notifyWaiting("enter_team_battle_view"); }

void TeamBattleMediator::refresh() {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  const bool inTeam = team.isHasJoinTeam(), wasInTeam = std::exchange(_inTeam, inTeam);
  // Seconds that the player's clock may be behind the server's, which ends all teams at the new day.
  constexpr std::int64_t kBehind = 10;
  const TimeUtil& time = world().get<TimeUtil>();
  // With the allowance, a clock that shows 5 seconds before the new day already gives the new
  // day's number.
  const std::int64_t today = time.dayNumber(time.now() + kBehind);
  // Kept from the moment of joining, so that the end of the team can be told from a departure on
  // the same day.
  if (inTeam && !wasInTeam) _joined = today;
  if (wasInTeam && !inTeam) {
    // If the day is still the same, the player has left the team himself and needs no tip.
    if (today != _joined) showTip(text("TeamBattle_Tip19"));
    // Popups about the team close, because it doesn't exist any more.
    after(0, [this] {
      // Popups are closed only if this screen is on top when the delayed call runs.
      if (client().scene().topView() == this) client().scene().popups().closeAllPopups();
    });
  }
  child("difficulty").setVisible(!inTeam);
  child("prepare").setVisible(inTeam);
  // Leaving is offered only until the team has passed its first stage.
  child("more.btn_leave").setVisible(inTeam && team.own().passStages == 0);
  if (inTeam)
    showPage("prepare", kTeamBattlePrepareView).refreshView();
  else
    showPage("difficulty", kTeamBattleDifficultyView);
  refreshRedPoints();
  // The flag is cleared only when inTeam is true, so the buff popup opens once and not at each
  // later refresh.
  if (inTeam && std::exchange(_showsBuff, false)) popup(kTeamBattleBuffView);
}

}  // namespace qel
