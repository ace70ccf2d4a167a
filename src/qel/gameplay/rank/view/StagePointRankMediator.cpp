/*
 * Shows the ranking of one stage point in a popup, as a single paged list without a podium.
 * _data.pointId selects the list in the shared rank model, and requests, rows, replays and the
 * final cleanup all go through it. Arriving pages are read back from the model by rank, and
 * fillRow serves both the ranked rows and the player's own row. Unlike the full-screen rankings,
 * this class requests the ranges exactly as the list widget asks for them.
 */
#include "qel/gameplay/rank/view/StagePointRankMediator.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/PagedList.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/rank/RankRow.h"
#include "qel/gameplay/stage/model/HardStagePoint.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

// Looked up anew at each call, so that no reference to a list is kept beyond a cleanup.
const RankList& StagePointRankMediator::list() const {
  return _ranks.getRankModel().list(protocol::rank::listKey(protocol::rank::kStagePoint, _data.pointId));
}

void StagePointRankMediator::enterWithData(const ShowStagePointRank& data) {
  // Has to come first: list() builds its key from _data and is already used below for the greatest
  // number of rows.
  _data = data;
  auto& rows = view().child<TableView>("main.list.rows");
  rows.onTap("btn_team1", [this](int row) { watch(row, 1); });
  rows.onTap("btn_team2", [this](int row) { watch(row, 2); });
  // Rows count from 1 and nothing stands above the list, so the row number is the rank without an
  // offset.
  rows.onTap("", [this](int row) {
    if (const BaseRankRecord* record = list().getRecordByRank(row))
      dispatch(EVT_SHOW_PLAYER_INFO, {.rid = record->getRid(), .showType = {}, .extraData = {}});
  });
  bindWidget<PagedList>("main.list", {.ask =
                                          [this](int first, int last, PagedList::PageLoaded came) {
                                            _ranks.requestSubRankData(
                                                protocol::rank::kStagePoint, _data.pointId, first, last,
                                                bind([this, came](bool ok) {
                                                  // Reports all records held so far, not the size of
                                                  // the page: 20 after ranks 1 to 20, and 35 once 21
                                                  // to 35 have followed. nullopt stands for a failed
                                                  // request.
                                                  came(ok ? std::optional(list().getRecordCount()) : std::nullopt);
                                                }));
                                          },
                                      .fill =
                                          [this](Node& cell, int row) {
                                            if (const BaseRankRecord* record = list().getRecordByRank(row))
                                              fillRow(cell, *record);
                                          },
                                      .fillOwn =
                                          [this](Node& cell) {
                                            const BaseRankRecord* self = list().getSelfRecord();
                                            if (self) fillRow(cell, *self);
                                            return self != nullptr;
                                          },
                                      .empty = text("StageRank_Empty"),
                                      .most = list().getMaxCount()});
}

void StagePointRankMediator::onRemove() {
  // Drops the records on leaving, so that the next visit does not begin with old places.
  _ranks.getRankModel().cleanUpRankDataList({protocol::rank::listKey(protocol::rank::kStagePoint, _data.pointId)});
}

void StagePointRankMediator::fillRow(Node& cell, const BaseRankRecord& record) {
  // Fractions of a second are cut off, not rounded: 83999 becomes 83.
  const auto seconds = static_cast<std::int64_t>(record.getFightTime() / 1000);
  fillRankRow(*this, cell.child("row"), record, text("StageRank_Time", Value::map({{"num", seconds}})));
  const std::string& club = record.getUnionName();
  // fillRankRow writes the subtitle into this same label and hides it when that is empty. Text and
  // visibility must therefore be set after it; players without a club get a substitute text.
  cell.child<Label>("row.club").setText(text("Rank_Text23") + (club.empty() ? text("Rank_Text3") : club));
  cell.child("row.club").setVisible(true);
  // Must follow fillRankRow, which clears the head.
  showRankedLevel(cell.child("row"), record);
  cell.child<Label>("combat.number")
      .setText(GameStyle::amountText(static_cast<std::int64_t>(record.getLowestCombat())));
  // A cell without these buttons is passed over. The lower bound of 1 matters for the player's own
  // row, since a rank of 0 would satisfy the upper bound alone.
  for (const char* team : {"btn_team1", "btn_team2"})
    if (Node* button = cell.find(team))
      button->setVisible(record.getRank() >= 1 && record.getRank() <= protocol::rank::kQuickestToWatch);
}

void StagePointRankMediator::watch(int rank, int team) {
  const BaseRankRecord* record = list().getRecordByRank(rank);
  // The cast gives null for a missing point and for one that is not a HardStagePoint. In either
  // case, or when the team has no entry, the tap does nothing.
  const auto* point = dynamic_cast<HardStagePoint*>(world().get<Stages>().getPointById(_data.pointId));
  const HardStagePoint::TeamEntry* entry = point ? point->getTeamByIndex(team) : nullptr;
  if (record && entry) _ranks.requestStageRankReport(record->getRid(), _data.pointId, entry->id);
}

}  // namespace qel
