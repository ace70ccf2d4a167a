#pragma once

#include <map>

#include "qel/gameplay/activity/model/BaseActivity.h"
#include "qel/gameplay/rank/model/MythRecord.h"

namespace qel {

/// The ranking of one club's players in a Moth Week. Its rows come page by page, in any order, and stay until
/// cleanUp().
class MythPlayerRankActivity : public BaseActivity {
 public:
  using BaseActivity::BaseActivity;

  int getRequestRankCountPerTime() const { return 20; }
  int getMaxCount() const;
  bool hasData() const { return getRecordCount() > 0; }
  /// A page of the server: {lb: [row], pr: the player's own row}, both of them optional.
  void syncRankList(const Value& page);
  void cleanUp();

  const std::map<int, MythRecord>& getRankList() const { return _rankList; }
  /// Null for a rank that is not held.
  const MythRecord* getRecordByRank(int rank) const;
  /// How many ranks are loaded from the first one on without a gap. The next page begins after them.
  int getRecordCount() const;
  const MythRecord* getSelfRecord() const { return _self.getRank() > 0 ? &_self : nullptr; }
  /// Whether the server may have more rows.
  bool getDataEnough() const { return _dataEnough; }

 private:
  std::map<int, MythRecord> _rankList;
  MythRecord _self;
  bool _dataEnough = true;
};

}  // namespace qel
