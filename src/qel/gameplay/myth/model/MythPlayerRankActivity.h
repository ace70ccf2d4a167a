#pragma once

#include <map>
#include <optional>
#include <string>

#include "qel/gameplay/rank/model/RankRecord.h"

namespace qel {

class World;

/// The rows of the Moth Week's ranking as far as they have come, page by page.
class MythPlayerRankActivity {
 public:
  explicit MythPlayerRankActivity(World& world) : _world(world) {}

  static int getRequestRankCountPerTime() { return 20; }
  /// How many rows anybody wants to see.
  int getMaxCount() const;
  bool hasData() const { return getRecordCount() > 0; }
  /// The server may have more.
  bool getDataEnough() const { return _dataEnough; }

  /// A page: {lb: rows, pr: the player's own}. A rank that came before is replaced.
  void syncRankList(const Value& data);
  const BaseRankRecord* getRecordByRank(int rank) const;
  const BaseRankRecord* getSelfRecord() const { return _self ? &*_self : nullptr; }
  /// Ranks without a gap, from 1 on; the next page begins behind them.
  int getRecordCount() const;
  void cleanUp();

 private:
  World& _world;
  std::map<int, BaseRankRecord> _rankList;
  std::optional<BaseRankRecord> _self;
  bool _dataEnough = true;
};

}  // namespace qel
