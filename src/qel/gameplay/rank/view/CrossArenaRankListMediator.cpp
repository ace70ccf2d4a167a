#include "qel/gameplay/rank/view/CrossArenaRankListMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/crossarena/api.h"
#include "qel/gameplay/rank/RankRow.h"

namespace qel {

using namespace protocol::rank;

void CrossArenaRankListMediator::enterWithData() {
  showRankings(
      text("CrossArena_Title"),
      {{.type = kCrossArena, .tab = "CrossArena_Title", .value = "Rank_Value_Combat", .infoType = "crossArena"}});
  setText("main.names.name_1.btn_bow", text("CrossArena_Cheer"));
}

std::string CrossArenaRankListMediator::homeOf(const BaseRankRecord& record) const {
  return townOf(client(), record.getRid()) + ". " + clubOf(record);
}

void CrossArenaRankListMediator::fillRow(Node& row, const BaseRankRecord& record) {
  RankListMediator::fillRow(row, record);
  showRankedLevel(row, record);
  Label& grade = row.child<Label>("grade");
  grade.setVisible(record.getStage() != 0);
  if (record.getStage() == 0) return;
  const Value& name = world().config().row<"CrossArenaRank">(std::to_string(record.getStage()))["Name"];
  grade.setText(text(name.view()) + " #" + std::to_string(record.getRankInStage()));
}

void CrossArenaRankListMediator::bow(const BaseRankRecord& first) {
  popup(kCrossArenaBoostView, {.rid = first.getRid(),
                               .nickName = first.getNickName(),
                               .headImg = first.getHeadId(),
                               .headFrame = first.getHeadFrameId()});
}

}  // namespace qel
