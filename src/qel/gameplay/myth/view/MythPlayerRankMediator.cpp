/*
 * Shows a club's players in a paged list whose pages are loaded as the list asks for them. The
 * list calls ask() with a range of ranks, the server's answer is synced into _ranks, and the rows
 * are then filled from there. enterWithData must create _ranks before it binds the list, because
 * the list's callbacks and its limits all come from it.
 */
#include "qel/gameplay/myth/view/MythPlayerRankMediator.h"

#include "protocol/myth.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/rank/RankRow.h"

namespace qel {

void MythPlayerRankMediator::enterWithData(const OpenMythPlayers& data) {
  _data = data;
  const BaseActivity* week = get<ActivitySystem>().getActivityById(data.activityId);
  if (!week) return close();
  _ranks = std::make_unique<MythPlayerRankActivity>(world(), week->getActIdByIndex(0));
  setText("main.title", data.clubName);
  bindWidget<PagedList>("main.list",
                        {.ask = [this](int first, int last, auto came) { ask(first, last, came); },
                         .fill = [this](Node& cell, int rank) { fill(cell, *_ranks->getRecordByRank(rank)); },
                         .fillOwn =
                             [this](Node& cell) {
                               // A player without a record gets no row: the cell stays untouched
                               // and the result is false.
                               const MythRecord* own = _ranks->getSelfRecord();
                               if (own) fill(cell, *own);
                               return own != nullptr;
                             },
                         .empty = text("MythRank_NoCatch"),
                         .perPage = _ranks->getRequestRankCountPerTime(),
                         .most = _ranks->getMaxCount()});
}

void MythPlayerRankMediator::ask(int first, int last, const PagedList::PageLoaded& came) {
  get<ActivitySystem>().requestDoChildActivity(
      _data.activityId, _ranks->getId(),
      Value::map(
          {{"doActivityType", protocol::myth::kShowPlayers}, {"club", _data.clubId}, {"start", first}, {"end", last}}),
      bind([this, came](const Value& answer) {
        // Sync before reporting the count, because the list's fill callback dereferences
        // getRecordByRank without a check.
        _ranks->syncRankList(answer["data"]);
        came(_ranks->getRecordCount());
      }),
      bind([came] { came({}); }));
}

void MythPlayerRankMediator::fill(Node& cell, const MythRecord& record) {
  fillRankRow(*this, cell.child("row"), record,
              GameStyle::amountText(static_cast<std::int64_t>(record.getMythScore())));
}

}  // namespace qel
