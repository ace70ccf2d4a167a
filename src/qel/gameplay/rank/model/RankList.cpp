/*
 * Merges loaded pages into one ranking without gaps and works out how many bows are left.
 */
#include "qel/gameplay/rank/model/RankList.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "protocol/rank.h"
#include "qel/gameplay/rank/model/MythRecord.h"
#include "qel/gameplay/rank/model/Worship.h"

namespace qel {

RankList::RankList(World& world, std::string key) : _world(world), _key(std::move(key)) {}

int RankList::getMaxCount() const {
  const bool ofPoint = _key.starts_with(std::to_string(protocol::rank::kStagePoint));
  return _world.config().constant(ofPoint ? "Stage_Rank_ShowNumber" : "Arena_Rank_Num").asInt(ofPoint ? 50 : 1000);
}

void RankList::synchronize(const Value& page) {
  if (!page.isMap()) return;
  for (const Value& row : page["rows"].items()) {
    const std::int64_t rank = row["rank"].integer();
    // A gap would give all rows below it a wrong rank.
    if (rank < 1 || rank > getRecordCount() + 1) continue;
    // With 20 rows loaded, rank 21 is appended, rank 5 is updated in place and rank 23 is dropped.
    // MythRecord serves all rankings, as its extra numbers stay 0 where a row lacks them.
    if (rank == getRecordCount() + 1) _records.push_back(std::make_unique<MythRecord>());
    _records[static_cast<std::size_t>(rank - 1)]->synchronize(row);
  }
  if (page["self"].isMap()) {
    // A new record keeps no fields of the old one; a page without "self" leaves the old record in
    // place.
    _self = std::make_unique<MythRecord>();
    _self->synchronize(page["self"]);
  }
  _total = page["total"].asInt();
  if (const BaseRankRecord* first = getRecordByRank(1)) _leaderRid = first->getRid();
}

// The leader and the used bows stay, because the red points need them even without rows.
void RankList::cleanUp() {
  _records.clear();
  _self.reset();
  _total = 0;
}

const BaseRankRecord* RankList::getRecordByRank(int rank) const {
  return rank >= 1 && rank <= getRecordCount() ? _records[static_cast<std::size_t>(rank - 1)].get() : nullptr;
}

// With 3 bows a day and 5 used, the result is 0, not -2.
int RankList::getLeaveWorshipNum() const { return std::max(Worship(_world).timesADay() - _worshipped, 0); }

}  // namespace qel
