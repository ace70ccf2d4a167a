#pragma once

#include <memory>
#include <string>
#include <vector>

#include "qel/gameplay/rank/model/BaseRankRecord.h"

namespace qel {

class World;

/// One ranking as far as it was loaded: ranks 1 to n without gaps, the player's own row, and today's bows.
class RankList {
 public:
  static constexpr int kPage = 20;
  RankList(World& world, std::string key);

  /// Takes a page, as protocol/rank.h describes it.
  void synchronize(const Value& page);
  /// Removes all rows, as if no page had been loaded.
  void cleanUp();

  int getRecordCount() const { return static_cast<int>(_records.size()); }
  /// Null for a rank that was not loaded.
  const BaseRankRecord* getRecordByRank(int rank) const;
  const BaseRankRecord* getSelfRecord() const { return _self.get(); }
  const std::vector<std::unique_ptr<BaseRankRecord>>& getRankList() const { return _records; }
  int getRequestRankCountPerTime() const { return kPage; }
  int getMaxCount() const;
  /// Whether the server may have more rows.
  bool getDataEnough() const { return getRecordCount() < std::min(_total, getMaxCount()); }

  void syncWorshipNum(int used) { _worshipped = used; }
  int getLeaveWorshipNum() const;
  void syncHeadPlayerRid(const Value& info) { _leaderRid = info["rid"].text(); }
  /// The role id of the leader; "" without one.
  const std::string& getHeadPlayerRid() const { return _leaderRid; }

 private:
  World& _world;
  std::string _key, _leaderRid;
  std::vector<std::unique_ptr<BaseRankRecord>> _records;
  std::unique_ptr<BaseRankRecord> _self;
  // How many rows the server has, and how often the player has bowed before the leader today.
  int _total = 0, _worshipped = 0;
};

}  // namespace qel
