#include "qel/gameplay/rank/view/CrossArenaRankListMediator.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/crossarena/api.h"

namespace qel {

using namespace protocol::rank;

void CrossArenaRankListMediator::enterWithData() {
  showRankings(
      text("CrossArena_Title"),
      {{.type = kCrossArena, .tab = "CrossArena_Title", .value = "Rank_Value_Combat", .infoType = "crossArena"}});
  setText("main.names.name_1.btn_bow", text("CrossArena_Cheer"));
}

std::string CrossArenaRankListMediator::homeOf(const BaseRankRecord& record) const {
  const std::string town = townOf(client(), record.getRid());
  if (record.getStage() == 0) return town;
  const Value& grade = world().config().row<"CrossArenaRank">(std::to_string(record.getStage()))["Name"];
  return town + ". " + text(grade.view()) + " #" + std::to_string(record.getRankInStage());
}

void CrossArenaRankListMediator::bow(const BaseRankRecord& first) {
  popup(kCrossArenaBoostView, {.rid = first.getRid(),
                               .nickName = first.getNickName(),
                               .headImg = first.getHeadId(),
                               .headFrame = first.getHeadFrameId()});
}

}  // namespace qel
