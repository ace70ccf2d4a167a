/*
 * Shows all special stages side by side and leads to the points of the one that is tapped.
 * enterWithData sets up the taps, red points and events once; refresh then redraws all stages
 * whenever the player's data or the day changes. A timer updates only the countdowns and the
 * visibility of the tickets each second. Each tap on a stage goes through open, which decides
 * between a tip and the next screen.
 */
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
  for (const std::string& id : get<SpStageSystem>().spStages().getStageIds()) {
    // Entering this screen counts as having seen the list, which clears the news at the entrance.
    // The news at the stage itself stays.
    get<SpStageSystem>().setNewOpenPointSeen(SpStageSystem::News::AtEntrance, id);
    onTap(id + ".btn_play", [this, id] { open(id); });
    onTap(id + ".frame", [this, id] { open(id); });
    bindWidget<ResourceDoubleWidget>(id + ".gain.double",
                                     {.environment = get<SpStageSystem>().spStages().environmentOf(id)});
    redPoint(id + ".btn_play", [this, id] { return get<SpStageSystem>().spStages().hasRedPoint(id); });
  }
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &SpStageMainMediator::refresh);
  // On a new day other stages are open.
  mapEvent(EVT_RESET_DONE, [this](const auto&) { refresh(); });
  every(1, [this] { showWaitingTimes(); });
  refresh();
}

void SpStageMainMediator::refresh() {
  const SpStages& spStages = get<SpStageSystem>().spStages();
  // The first stage with fights left is highlighted, unless a certain one is wanted.
  const auto& all = spStages.getStageIds();
  const auto next = std::ranges::find_if(all, [&](const std::string& id) { return spStages.hasChallengeTimes(id); });
  // A wanted stage wins even if it is closed or has no fights left. Without one, and with no
  // fights left anywhere, "" matches no stage and nothing is highlighted.
  const std::string chosen = !_wanted.empty() ? _wanted : next == all.end() ? "" : *next;
  for (const std::string& id : all) showStage(id, id == chosen);
  showWaitingTimes();
  refreshRedPoints();
}

/// If the wanted stage is closed today, a tip says when it is open.
void SpStageMainMediator::didFinishLaunching() {
  notifyWaiting("enter_spStage_view");
  // The stage is closed here, so open shows a tip and never goes on to the next screen.
  if (!_wanted.empty() && !get<SpStageSystem>().spStages().isStageOpen(_wanted)) open(_wanted);
}

void SpStageMainMediator::showWaitingTimes() {
  const SpStages& spStages = get<SpStageSystem>().spStages();
  for (const std::string& id : spStages.getStageIds()) {
    // An open stage shows either its tickets or, once they are used up, the countdown. A closed
    // one shows neither.
    const bool done = spStages.isStageOpen(id) && !spStages.hasChallengeTimes(id);
    child(id + ".rest").setVisible(done);
    child(id + ".tickets").setVisible(spStages.isStageOpen(id) && !done);
    if (!done) continue;
    const auto rest = static_cast<double>(spStages.getRefreshRemainTime(id));
    setText(id + ".rest",
            text("StageSp_Rest", Value::map({{"time", TimeUtil::formatTime("${HH}:${MM}:${SS}", rest)}})));
  }
}

void SpStageMainMediator::showStage(const std::string& id, bool chosen) {
  const SpStages& spStages = get<SpStageSystem>().spStages();
  // The tip is empty for an unlocked stage. Otherwise it takes the place of the opening days
  // below, since the days don't help while the stage is locked.
  const std::string locked = SystemKeeper(world()).isUnlock(id).tip;
  const bool plays = spStages.isStageOpen(id);
  Node& show = child(id);
  setText(id + ".sign.name", text(spStages.getConfig(id)["Name"].view()));
  show.child("frame.scene.curtain").setVisible(!plays);
  show.child("when").setVisible(!plays);
  setText(id + ".when.days",
          locked.empty() ? text("StageSp_PlaysOn", Value::map({{"days", spStages.getOpenTimeStr(id)}})) : locked);
  show.child("new").setVisible(plays && get<SpStageSystem>().isShowNewOpenPoint(SpStageSystem::News::AtStage, id));
  show.child("gain").setVisible(plays);
  show.child("glow").setVisible(chosen);
  show.child<Panel>("frame").setLook(chosen ? "lit" : "plum");
  show.child<Panel>("sign").setLook(chosen ? "ribbon" : "night flat");
  show.child<Button>("btn_play").setStyle(chosen ? Button::Style::Main : Button::Style::Quiet);
  // Without the button, a closed stage can still be tapped on its frame, which explains why it is
  // closed.
  show.child("btn_play").setVisible(plays);
  // Fills in the tickets only; showWaitingTimes decides whether they are visible, so refresh calls
  // it after this method.
  showTickets(show.child("tickets"), child("ticket"), spStages.getStageLeaveTime(id), spStages.getDailyTimes(id));
}

void SpStageMainMediator::open(const std::string& id) {
  const SpStages& spStages = get<SpStageSystem>().spStages();
  // The lock is checked before the weekday, because a locked stage also counts as not open and
  // would otherwise only name its days.
  if (const std::string locked = SystemKeeper(world()).isUnlock(id).tip; !locked.empty()) return showTip(locked);
  if (!spStages.isStageOpen(id))
    return showTip(text("StageSp_PlaysOn", Value::map({{"days", spStages.getOpenTimeStr(id)}})));
  push(kSpStagePointView, {.stageId = id});
}

}  // namespace qel
