#pragma once

#include <map>

#include "qel/gameplay/activity/model/BaseActivity.h"
#include "qel/gameplay/rank/model/MythRecord.h"

namespace qel {

/// Who has caught what in a Moth Week, for one club at a time. Its rows come page by page, in any order, and stay until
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
  /// Ranks from the first one on without a gap: whoever wants more asks for what follows.
  int getRecordCount() const;
  const MythRecord* getSelfRecord() const { return _self.getRank() > 0 ? &_self : nullptr; }
  /// The server may have more.
  bool getDataEnough() const { return _dataEnough; }

 private:
  std::map<int, MythRecord> _rankList;
  MythRecord _self;
  bool _dataEnough = true;
};

}  // namespace qel
