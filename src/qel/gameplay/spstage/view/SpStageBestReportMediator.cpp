/*
 * Asks for the best fights at a point when the popup opens and builds one row for each when the
 * answer arrives. The grades and the replay buttons use the point id kept from the opening.
 */
#include "qel/gameplay/spstage/view/SpStageBestReportMediator.h"

#include "engine/widgets/Label.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/spstage/controller/SpStageSystem.h"

namespace qel {

void SpStageBestReportMediator::enterWithData(const SpStageBest& data) {
  _pointId = data.pointId;
  // Hidden until the answer is there, so that the popup doesn't claim there are no fights while it
  // waits.
  child("main.none").setVisible(false);
  get<SpStageSystem>().requestGetBestReports(_pointId, bind([this](auto reports) { show(std::move(reports)); }));
}

void SpStageBestReportMediator::show(std::vector<protocol::spstage::BestReport> reports) {
  child("main.none").setVisible(reports.empty());
  const SpStages& spStages = get<SpStageSystem>().spStages();
  for (const auto& report : reports) {
    Node& row = child("main.fights").add(child("fight").clone()).setVisible(true).setName(report.rid);
    get<IconFactory>().showPlayer(row.child("head"), report.headImg, report.headFrame);
    row.child<Label>("name").setText(report.nickname);
    row.child<Label>("combat").setText(
        text("StageSp_Combat", Value::map({{"num", GameStyle::amountText(static_cast<std::int64_t>(report.combat))}})));
    row.child<Label>("grade").setText(spStages.getScoreText(_pointId, report.progress));
    // The button needs its own copy of the rid, because the reports are gone once this method
    // returns.
    onTap(row.child("btn_watch"),
          [this, rid = report.rid] { get<SpStageSystem>().requestWatchSpReport(_pointId, rid); });
  }
}

}  // namespace qel
