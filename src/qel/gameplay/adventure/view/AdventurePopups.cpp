/*
 * Drives three windows: the list of stops, the editor for the adventure teams and the popup of one
 * box. The list is read anew from the stage after a player synchronization, the editor page
 * changes with the chosen tab, and the box popup is redrawn once a second. Requests go out through
 * AdventureSystem. The list closes when the answer to a move has come, while the box popup closes
 * before its request is sent.
 */
#include "qel/gameplay/adventure/view/AdventurePopups.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/team/api.h"

namespace qel {

using namespace protocol::adventure;

// --- the way

void AdventureMapMediator::enterWithData() {
  showTopInfo(*this, text("Adventure_Stops"), {CurrencyIdKind::kVitality});
  // The table counts its rows from 1 and the list from 0, so row 1 is _points[0].
  view().child<TableView>("way.points").onTap("btn_go", [this](int row) {
    go(_points[static_cast<std::size_t>(row) - 1]);
  });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &AdventureMapMediator::refresh);
  refresh();
}

void AdventureMapMediator::refresh() {
  _points = stage().getAdventureShowPointList();
  // The member itself is reversed and not a copy for display, because the tap handler uses the
  // same row numbers. Otherwise a tap would send the heroes to a different stop from the one shown
  // in the row.
  std::reverse(_points.begin(), _points.end());  // where the road leads comes first
  view()
      .child<TableView>("way.points")
      .show(
          _points.size(), [this](Node& cell, int row) { fill(cell, _points[static_cast<std::size_t>(row) - 1]); },
          true);
}

void AdventureMapMediator::fill(Node& cell, const std::string& point) {
  // An empty reason means that the stop is open. A closed one shows the reason in place of the
  // boss's name, a gray portrait and no button.
  const std::string closed = stage().whyClosed(point);
  const bool here = point == stage().getAdventurePoint();
  const Value& boss =
      world().config().getRecordById("StageAdventureBoss", stage().getPointConfig(point)["Boss"].view());
  cell.setName(point);
  cell.child<Label>("name").setText(text("Adventure_Stop", Value::map({{"num", stage().getNumber(point)}})) +
                                    " \u00B7 " + stage().getMapName(point));
  cell.child<Label>("boss").setText(closed.empty() ? text(boss["Name"].view()) : closed);
  Node& head = cell.child("head");
  // Cells are filled again on each refresh, so the former portrait is removed before a new one is
  // added. The rewards below are handled in the same way.
  head.removeChildren();
  head.add(makePortrait(boss["Model"].view(), 56)).setPosition(28, 28).setGray(!closed.empty());
  showStars(cell.child("stars"), stage().getStarCount(point), AdventureStage::kStars, 22);
  Node& hourly = cell.child("hourly");
  hourly.removeChildren();
  for (const Amount& one : stage().hourlyAt(point)) {
    Node& reward = hourly.add(child("reward").clone());
    reward.setVisible(true);
    reward.child<Sprite>("icon").setPicture(Pictures::icon(one.id, 26));
    reward.child<Label>("amount").setText(
        text("Adventure_PerHour", Value::map({{"num", GameStyle::amountText(one.amount)}})));
  }
  auto& button = cell.child<Button>("btn_go");
  button.setVisible(closed.empty());
  // The current stop keeps its button as a sign of where the heroes are, but it can't be tapped.
  button.setEnabled(!here);
  button.setText(text(here ? "Adventure_Here" : "Adventure_Go"));
}

void AdventureMapMediator::go(const std::string& point) {
  // The window waits for the answer and closes only then.
  get<AdventureSystem>().ask(kChangeAdventurePoint, Value::map({{"pointId", point}}),
                             [this](const Value&) { dismiss(); });
}

// --- the teams

void AdventureEmbattleMediator::enterWithData(const AdventureTeams& data) {
  // Kept as a member because showTab reads it on each later change of the tab, after this method
  // has returned.
  _data = data;
  showTopInfo(*this, text("Adventure_Teams"));
  setClickEnv("embattle.backBtn", "btn_back");
  // The clamp keeps the selection within the existing tabs; an index of 0, for example, selects
  // the first one.
  TabBtnWidget::Data tabs{.btnDatas = {},
                          .onClickTab = [this](int team) { showTab(team); },
                          .selected = std::clamp(data.battleIndex, 1, AdventureStage::kStars)};
  for (int team = 1; team <= AdventureStage::kStars; ++team)
    tabs.btnDatas.push_back({text("Adventure_Team", Value::map({{"num", team}})), "star"});
  bindWidget<TabBtnWidget>("tab_panel", std::move(tabs));
}

// The other pages are removed before the new one opens, so the changes that they save on removal
// are made by the time the new page is built.
void AdventureEmbattleMediator::showTab(int team) {
  // The others are made anew, and save what was changed as they go.
  for (int other = 1; other <= AdventureStage::kStars; ++other) {
    const std::string slot = "editors.team" + std::to_string(other);
    if (other != team) removePages(slot);
    child(slot).setVisible(other == team);
  }
  std::function<void()> fight;
  // Only the team whose fight is next gets the callback, and only when the window was opened for a
  // certain stop. For the others it stays empty.
  if (!_data.pointId.empty() && team == _data.battleIndex)
    fight = [this] { get<AdventureSystem>().requestEnterAdventureBattle(_data.pointId); };
  showPage("editors.team" + std::to_string(team), kSpStageTeamView,
           {.teamType = std::string(TeamType::kAdventure),
            .environment = std::string(GameEnvType::kAdventure),
            .battleCallback = fight,
            .wave = team});
}

// --- a box

void AdventureBoxMediator::enterWithData(const OpenAdventureBox& data) {
  const AdventureStage& stage = get<AdventureSystem>().stage();
  const auto boxes = stage.getOpenBoxMap();
  const auto found = std::find_if(boxes.begin(), boxes.end(), [&](const auto& box) { return box.slot == data.slot; });
  // A missing slot gives quality 0 and end time 0 and therefore counts as ready. A slot that is
  // found uses at least quality 1.
  const int quality = found == boxes.end() ? 0 : std::max(found->quality, 1);
  const std::int64_t end = found == boxes.end() ? 0 : found->endTime;
  const Value& config = stage.getBoxConfig(quality);
  get<IconFactory>().fill(child("main.rewards"), world().get<RewardSystem>().getContent(config["Reward"].text()),
                          {.size = 84});
  // Reads the clock at each call and stops at 0: with an end 5 seconds ahead it gives 5, and 10
  // seconds later 0.
  const auto secondsLeft = [this, end] { return std::max<std::int64_t>(end - world().get<TimeUtil>().now(), 0); };
  // Holds only what changes with the time. The price itself is fixed and is set once below; here
  // it is just hidden when the box is ready.
  const auto tick = [=, this] {
    const auto left = static_cast<double>(secondsLeft());
    child("main.price").setVisible(left > 0);
    setText("main.time", left > 0 ? text("Adventure_BoxTime",
                                         Value::map({{"time", TimeUtil::formatTime("${HH}:${MM}:${SS}", left)}}))
                                  : text("Adventure_BoxReady"));
  };
  tick();
  every(1, tick);
  const std::int64_t price = config["Price"].integer();
  setText("main.price.amount", std::to_string(price));
  // Both handlers keep a copy, since they run after this method has returned. The same slot number
  // goes into each of the three possible requests.
  const Value place = Value::map({{"positionId", data.slot}});
  onTap("main.row.btn_open", [=, this] {
    const bool ready = secondsLeft() == 0;
    // Without enough diamonds the popup stays open and nothing is sent. A box that is ready skips
    // this check.
    if (!ready && !get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, price, Shortage::Source)) return;
    close();
    get<AdventureSystem>().claim(ready ? kObtainAdBoxReward : kUnlockAdBoxReward, place);
  });
  onTap("main.row.btn_leave", [=, this] {
    popup(kAlertView,
          {.content = text("Adventure_LeaveSure"),
           .okText = text("Adventure_LeaveBox"),
           .sureBtn = true,
           .cancelBtn = true},
          [=, this](const AlertAnswer& answer) {
            if (answer.response != AlertResponse::kOK) return;
            close();
            get<AdventureSystem>().ask(kCloseAdBoxReward, place);
          });
  });
}

}  // namespace qel
