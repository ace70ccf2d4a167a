#include "qel/gameplay/myth/model/MythPlayerRankActivity.h"

#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

int MythPlayerRankActivity::getMaxCount() const {
  return static_cast<int>(_world.config().constant("Rank_Show_Number").integer());
}

void MythPlayerRankActivity::syncRankList(const Value& data) {
  if (const Value& rows = data["lb"]; !rows.isNull()) {
    for (const Value& row : rows.items()) {
      BaseRankRecord record;
      record.synchronize(row);
      _rankList.insert_or_assign(record.getRank(), std::move(record));
    }
    _dataEnough = static_cast<int>(rows.size()) >= getRequestRankCountPerTime();
  }
  if (const Value& own = data["pr"]; own.isMap() && !own.empty()) _self.emplace().synchronize(own);
}

const BaseRankRecord* MythPlayerRankActivity::getRecordByRank(int rank) const {
  const auto found = _rankList.find(rank);
  return found == _rankList.end() ? nullptr : &found->second;
}

int MythPlayerRankActivity::getRecordCount() const {
  int count = 0;
  while (_rankList.contains(count + 1)) ++count;
  return count;
}

void MythPlayerRankActivity::cleanUp() {
  _rankList.clear();
  _self.reset();
  _dataEnough = true;
}

}  // namespace qel
