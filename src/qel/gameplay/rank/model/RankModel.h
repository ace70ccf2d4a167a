#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/rank.h"
#include "qel/gameplay/rank/model/RankList.h"

namespace qel {

class World;

/// All rankings that the client knows of, by key (protocol::rank::listKey).
class RankModel {
 public:
  explicit RankModel(World& world);

  void synchronize(const Value& page, int type) { list(protocol::rank::listKey(type)).synchronize(page); }
  void synchronizeSub(const Value& page, int type, std::string_view subId) {
    list(protocol::rank::listKey(type, subId)).synchronize(page);
  }
  /// Null for a ranking that was never loaded. Rankings with bows always exist.
  RankList* getRankListByType(std::string_view key) const;
  RankList* getRankListByTypeAndSubId(int type, std::string_view subId) const {
    return getRankListByType(protocol::rank::listKey(type, subId));
  }
  void cleanUpRankDataList(const std::vector<std::string>& keys);
  /// Creates the ranking if it is missing.
  RankList& list(std::string_view key);

 private:
  World& _world;
  std::map<std::string, std::unique_ptr<RankList>, std::less<>> _lists;
};

}  // namespace qel
