#include "qel/gameplay/spstage/view/SpStageMainMediator.h"

#include <algorithm>

#include "engine/widgets/Button.h"
#include "engine/widgets/Panel.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/base/ResetSystem.h"
#include "qel/gameplay/common/ResourceDoubleWidget.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/spstage/api.h"
#include "qel/gameplay/spstage/view/Tickets.h"

namespace qel {

void SpStageMainMediator::enterWithData(const OpenSpStages& data) {
  _wanted = data.stageId;
  showTopInfo(*this, text("StageSp_Title"), {CurrencyIdKind::kGold});
  for (const std::string& id : get<SpStageSystem>().shows().getStageIds()) {
    get<SpStageSystem>().setNewOpenPointSeen(SpStageSystem::News::AtEntrance, id);
    onTap(id + ".btn_play", [this, id] { open(id); });
    onTap(id + ".frame", [this, id] { open(id); });
    bindWidget<ResourceDoubleWidget>(id + ".gain.double",
                                     {.environment = get<SpStageSystem>().shows().environmentOf(id)});
    redPoint(id + ".btn_play", [this, id] { return get<SpStageSystem>().shows().hasRedPoint(id); });
  }
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &SpStageMainMediator::refresh);
  // Other shows play on a new day.
  mapEvent(EVT_RESET_DONE, [this](const auto&) { refresh(); });
  every(1, [this] { showRest(); });
  refresh();
}

void SpStageMainMediator::refresh() {
  const SpStages& shows = get<SpStageSystem>().shows();
  // The first show with fights left.
  const auto& all = shows.getStageIds();
  const auto next = std::ranges::find_if(all, [&](const std::string& id) { return shows.hasChallengeTimes(id); });
  const std::string chosen = !_wanted.empty() ? _wanted : next == all.end() ? "" : *next;
  for (const std::string& id : all) showStage(id, id == chosen);
  showRest();
  refreshRedPoints();
}

/// If the wanted show doesn't play today, tells when it does.
void SpStageMainMediator::didFinishLaunching() {
  notifyWaiting("enter_spStage_view");
  if (!_wanted.empty() && !get<SpStageSystem>().shows().isStageOpen(_wanted)) open(_wanted);
}

void SpStageMainMediator::showRest() {
  const SpStages& shows = get<SpStageSystem>().shows();
  for (const std::string& id : shows.getStageIds()) {
    const bool done = shows.isStageOpen(id) && !shows.hasChallengeTimes(id);
    child(id + ".rest").setVisible(done);
    child(id + ".tickets").setVisible(shows.isStageOpen(id) && !done);
    if (!done) continue;
    const auto rest = static_cast<double>(shows.getRefreshRemainTime(id));
    setText(id + ".rest",
            text("StageSp_Rest", Value::map({{"time", TimeUtil::formatTime("${HH}:${MM}:${SS}", rest)}})));
  }
}

void SpStageMainMediator::showStage(const std::string& id, bool chosen) {
  const SpStages& shows = get<SpStageSystem>().shows();
  const std::string locked = SystemKeeper(world()).isUnlock(id).tip;
  const bool plays = shows.isStageOpen(id);
  Node& show = child(id);
  setText(id + ".sign.name", text(shows.getConfig(id)["Name"].view()));
  show.child("frame.scene.curtain").setVisible(!plays);
  show.child("when").setVisible(!plays);
  setText(id + ".when.days",
          locked.empty() ? text("StageSp_PlaysOn", Value::map({{"days", shows.getOpenTimeStr(id)}})) : locked);
  show.child("new").setVisible(plays && get<SpStageSystem>().isShowNewOpenPoint(SpStageSystem::News::AtShow, id));
  show.child("gain").setVisible(plays);
  show.child("glow").setVisible(chosen);
  show.child<Panel>("frame").setLook(chosen ? "lit" : "plum");
  show.child<Panel>("sign").setLook(chosen ? "ribbon" : "night flat");
  show.child<Button>("btn_play").setStyle(chosen ? Button::Style::Main : Button::Style::Quiet);
  show.child("btn_play").setVisible(plays);
  showTickets(show.child("tickets"), child("ticket"), shows.getStageLeaveTime(id), shows.getDailyTimes(id));
}

void SpStageMainMediator::open(const std::string& id) {
  const SpStages& shows = get<SpStageSystem>().shows();
  if (const std::string locked = SystemKeeper(world()).isUnlock(id).tip; !locked.empty()) return showTip(locked);
  if (!shows.isStageOpen(id)) return showTip(text("StageSp_PlaysOn", Value::map({{"days", shows.getOpenTimeStr(id)}})));
  push(kSpStagePointView, {.stageId = id});
}

}  // namespace qel
