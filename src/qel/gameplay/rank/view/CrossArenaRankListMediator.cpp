/*
 * Shows the ranking of the World Stage on the common list screen, with higher rows, a town and a
 * grade for each player. Where other rankings send a bow, it opens a popup to cheer for the
 * leader.
 */
#include "qel/gameplay/rank/view/CrossArenaRankListMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/crossarena/api.h"
#include "qel/gameplay/rank/RankRow.h"

namespace qel {

using namespace protocol::rank;

void CrossArenaRankListMediator::enterWithData() {
  // The rows are higher than in other rankings, because the town has a line of its own.
  constexpr float kRow = 84, kOwn = 94;
  view().child<TableView>("main.list.rows").setRowLength([](int) { return kRow; });
  Node& own = child("main.list.own");
  // The player's own row lies outside the table, so its height is set apart from the row length;
  // the width stays.
  own.setSize({own.size().width, kOwn});
  showRankings(
      text("CrossArena_Title"),
      {{.type = kCrossArena, .tab = "CrossArena_Title", .value = "Rank_Value_Combat", .infoType = "crossArena"}});
  setText("main.names.name_1.btn_bow", text("CrossArena_Cheer"));
}

void CrossArenaRankListMediator::fillRow(Node& row, const BaseRankRecord& record) {
  // The base class fills the common parts first; the lines below add what this ranking shows
  // besides.
  RankListMediator::fillRow(row, record);
  showRankedLevel(row, record);
  row.child<Label>("town").setText(townOf(client(), record.getRid()));
  row.child("town").setVisible(true);
  Label& grade = row.child<Label>("grade");
  // Set before the return, so a row filled again for a player without a grade hides the old text.
  // Stage 0 means no grade, and the config is not asked for it.
  grade.setVisible(record.getStage() != 0);
  if (record.getStage() == 0) return;
  const auto of = world().config().row<"CrossArenaRank">(std::to_string(record.getStage()));
  // Place 12 within the grade reads as the grade's name followed by " #12".
  grade.setText(text(of["Name"].view()) + " #" + std::to_string(record.getRankInStage()));
  GameStyle::setCrossArenaGradeText(grade, of["RankCatalog"].asInt());
}

// Sends no request itself; the popup gets the leader's data from the record.
void CrossArenaRankListMediator::bow(const BaseRankRecord& first) {
  popup(kCrossArenaBoostView, {.rid = first.getRid(),
                               .nickName = first.getNickName(),
                               .headImg = first.getHeadId(),
                               .headFrame = first.getHeadFrameId()});
}

}  // namespace qel
