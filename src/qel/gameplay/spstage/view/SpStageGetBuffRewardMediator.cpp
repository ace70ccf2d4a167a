/*
 * Fills the popup with the name and percentage of the buff in the box's config row; a share of 0.1
 * is shown as 10.
 */
#include "qel/gameplay/spstage/view/SpStageGetBuffRewardMediator.h"

#include "common/Number.h"
#include "config/ConfigReader.h"

namespace qel {

void SpStageGetBuffRewardMediator::enterWithData(const SpStageBuff& data) {
  const Value& event = world().config().row<"StageSpProgress">(data.boxId)["Event"];
  setText("main.title", text(event["name"].view()));
  setText("main.what", text("StageSp_Buff", Value::map({{"num", floorFixed(event["percent"].number() * 100)}})));
}

}  // namespace qel
