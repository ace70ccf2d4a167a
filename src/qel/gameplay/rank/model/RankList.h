#pragma once

#include <memory>
#include <string>
#include <vector>

#include "qel/gameplay/rank/model/BaseRankRecord.h"

namespace qel {

class World;

/// One ranking as far as it was asked for: ranks 1 to n without gaps, the player's own row, and the bows of today.
class RankList {
 public:
  static constexpr int kPage = 20;
  RankList(World& world, std::string key);

  /// A page of protocol/rank.h.
  void synchronize(const Value& page);
  /// As before the first page.
  void cleanUp();

  int getRecordCount() const { return static_cast<int>(_records.size()); }
  /// Null for a rank that is not held.
  const BaseRankRecord* getRecordByRank(int rank) const;
  const BaseRankRecord* getSelfRecord() const { return _self.get(); }
  const std::vector<std::unique_ptr<BaseRankRecord>>& getRankList() const { return _records; }
  int getRequestRankCountPerTime() const { return kPage; }
  int getMaxCount() const;
  /// The server may have more.
  bool getDataEnough() const { return getRecordCount() < std::min(_total, getMaxCount()); }

  void syncWorshipNum(int used) { _worshipped = used; }
  int getLeaveWorshipNum() const;
  void syncHeadPlayerRid(const Value& info) { _head = info["rid"].text(); }
  /// "" when nobody leads.
  const std::string& getHeadPlayerRid() const { return _head; }

 private:
  World& _world;
  std::string _key, _head;
  std::vector<std::unique_ptr<BaseRankRecord>> _records;
  std::unique_ptr<BaseRankRecord> _self;
  int _total = 0, _worshipped = 0;
};

}  // namespace qel
