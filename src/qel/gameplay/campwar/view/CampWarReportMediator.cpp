/*
 * Shows fight reports in a popup with two tabs, one for the player's own fights and one for the
 * camp's. Choosing a tab requests its reports, and the answer replaces `_reports`, from which the
 * table fills its cells and the watch button takes its report id. The wording of a row depends on
 * the open tab and on which side the player fought.
 */
#include "qel/gameplay/campwar/view/CampWarReportMediator.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TimeAgo.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

void CampWarReportMediator::enterWithData() {
  auto& list = view().child<TableView>("main.list");
  // Rows count from 1 and `_reports` from 0, so row 1 is `_reports[0]`.
  list.onTap("btn_watch",
             [this](int row) { _system.watch(_reports[static_cast<std::size_t>(row - 1)].fight.reportId); });
  // Hidden until an answer shows that there are no reports.
  child("main.empty").setVisible(false);
  bindWidget<TabBtnWidget>("tabs", {.btnDatas = {{text("Arena_Mine")}, {text("CampWar_Reports_Camp")}},
                                    .onClickTab = [this](int tab) { showTab(tab); }});
  showTab(1);
}

void CampWarReportMediator::showTab(int tab) {
  _tab = tab;
  // Tab 2 asks for the camp's reports. An answer that comes after a switch to the other tab is
  // dropped, or it would fill the list with the wrong reports.
  _system.requestReports(tab == 2, bind([this, tab](std::vector<CampWarReport> reports) {
                           if (tab != _tab) return;
                           _reports = std::move(reports);
                           child("main.empty").setVisible(_reports.empty());
                           view().child<TableView>("main.list").show(_reports.size(), [this](Node& cell, int row) {
                             fill(cell, _reports[static_cast<std::size_t>(row - 1)]);
                           });
                         }));
}

void CampWarReportMediator::fill(Node& cell, const CampWarReport& report) {
  const CampWarGame& game = _system.getCurrentCampWarGame();
  const ArenaReport& fight = report.fight;
  const std::string& own = world().get<Player>().getRid();
  // In the camp's tab `attacked` is always true, so the defender's head is shown there.
  const bool mine = _tab == 1, attacked = mine ? fight.attacker.rid == own : true;
  const ArenaReport::Side& shown = attacked ? fight.defender : fight.attacker;
  const std::string seat = game.getSeatName(game.getHall().placeOf(report.xy));
  get<IconFactory>().showPlayer(cell.child("head"), shown.headImg, shown.headFrame);
  std::string title = _system.outcomeOf(report);
  // A won fight doesn't have to take the seat: with `won` but not `taken` the title is
  // "CampWar_Won_Fight".
  if (mine && attacked)
    title = text(report.taken ? "CampWar_Won"
                 : fight.won  ? "CampWar_Won_Fight"
                              : "CampWar_Lost",
                 Value::map({{"name", seat}}));
  // `won` is meant from the attacker's side, so for a defending player it means a defeat.
  if (mine && !attacked)
    title = text(fight.won ? "CampWar_Beaten" : "CampWar_Held", Value::map({{"name", text("CampWar_Yours")}}));
  cell.child<Label>("name").setText(title);
  // Shows what the title leaves out: the seat, the rival, or both.
  const std::string about = !mine ? seat : attacked ? shown.nickname : shown.nickname + ", " + seat;
  cell.child<Label>("when").setText(about + ", " + timeAgo(world(), fight.time));
  cell.child("new").setVisible(fight.isNew);
}

}  // namespace qel
