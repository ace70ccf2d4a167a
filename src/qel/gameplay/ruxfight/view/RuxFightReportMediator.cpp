/*
 * Lists the highlighted fights and asks the system to show the one tapped. enterWithData sets up
 * the tap and sends the request, and refresh fills the table when the answer arrives. Both find a
 * fight in the system's report by its row number, and a reset event closes the popup.
 */
#include "qel/gameplay/ruxfight/view/RuxFightReportMediator.h"

#include "engine/Action.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"

namespace qel {

void RuxFightReportMediator::enterWithData() {
  mapEvent(EVT_RUXFIGHT_RESET, [this](const None&) { close(); });
  auto& list = view().child<TableView>("main.list");
  list.onTap("btn_watch", [this](int row) {
    // The fight is looked up at the tap, in the report as it is then; row 3 gives entry 2.
    const RuxHighlight& one = _system.getRuxFightReport().getWonderfulReport()[static_cast<std::size_t>(row - 1)];
    _system.requestWatchTourVsShow({.reportId = one.reportId, .index = one.index});
  });
  child("main.empty").setVisible(false);
  _system.requestTourVsShow(bind([this] { refresh(); }));
}

void RuxFightReportMediator::refresh() {
  const std::vector<RuxHighlight>& fights = _system.getRuxFightReport().getWonderfulReport();
  // An empty report gives the notice and a table without rows.
  child("main.empty").setVisible(fights.empty());
  view().child<TableView>("main.list").show(fights.size(), [this, &fights](Node& cell, int row) {
    const RuxHighlight& one = fights[static_cast<std::size_t>(row - 1)];
    cell.child<Label>("round").setText(_system.getFinalRoundText(one.round));
    cell.child<Label>("winner").setText(one.winner);
    cell.child<Label>("loser").setText(one.loser);
    cell.child("seen").setVisible(_system.isWdReportWatched(one.index));
  });
}

}  // namespace qel
