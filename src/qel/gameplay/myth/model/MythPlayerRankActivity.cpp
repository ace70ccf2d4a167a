/*
 * Collects a ranking page by page in a map keyed by rank, so that a rank that comes again replaces
 * its old row.
 */
#include "qel/gameplay/myth/model/MythPlayerRankActivity.h"

#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

int MythPlayerRankActivity::getMaxCount() const { return _world.config().constant("Rank_Show_Number").asInt(); }

void MythPlayerRankActivity::syncRankList(const Value& page) {
  if (const Value& rows = page["lb"]; rows.isList()) {
    for (const Value& row : rows.items()) {
      MythRecord record;
      record.synchronize(row);
      _rankList.insert_or_assign(record.getRank(), std::move(record));
    }
    // A page with fewer than 20 rows counts as the last one. A page without "lb" leaves the flag
    // alone.
    _dataEnough = static_cast<int>(rows.size()) >= getRequestRankCountPerTime();
  }
  if (page["pr"].empty()) return;
  _self = {};
  _self.synchronize(page["pr"]);
}

void MythPlayerRankActivity::cleanUp() {
  _rankList.clear();
  _self = {};
  _dataEnough = true;
}

const MythRecord* MythPlayerRankActivity::getRecordByRank(int rank) const {
  const auto found = _rankList.find(rank);
  return found == _rankList.end() ? nullptr : &found->second;
}

int MythPlayerRankActivity::getRecordCount() const {
  // Ranks 1, 2, 3 and 5 give 3, as the gap at 4 ends the count.
  int count = 0;
  while (_rankList.contains(count + 1)) ++count;
  return count;
}

}  // namespace qel
