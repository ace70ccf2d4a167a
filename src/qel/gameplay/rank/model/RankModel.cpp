/*
 * Owns the rankings by key and creates them on first use.
 */
#include "qel/gameplay/rank/model/RankModel.h"

#include "legs/World.h"
#include "qel/gameplay/rank/model/Worship.h"

namespace qel {

RankModel::RankModel(World& world) : _world(world) {
  // These must exist from the start, because bowsLeft() in RankSystem reads them before a page was
  // loaded.
  for (const std::string& key : Worship::lists()) list(key);
}

RankList& RankModel::list(std::string_view key) {
  const auto found = _lists.find(key);
  if (found != _lists.end()) return *found->second;
  return *_lists.emplace(key, std::make_unique<RankList>(_world, std::string(key))).first->second;
}

RankList* RankModel::getRankListByType(std::string_view key) const {
  const auto found = _lists.find(key);
  return found == _lists.end() ? nullptr : found->second.get();
}

void RankModel::cleanUpRankDataList(const std::vector<std::string>& keys) {
  // Lists are emptied but not removed, so references from list() stay valid; unknown keys are
  // passed over.
  for (const std::string& key : keys)
    if (RankList* list = getRankListByType(key)) list->cleanUp();
}

}  // namespace qel
