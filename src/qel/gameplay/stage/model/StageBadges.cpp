/*
 * Keeps the badges in step with the player's data and decides how long screens show them. The list
 * is filled from the table before the subscription starts, so updates find their badges, and sync
 * only moves a badge forward.
 */
#include "qel/gameplay/stage/model/StageBadges.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

StageBadges::StageBadges(World& world) : _world(world) {
  for (const std::string& id : world.config().getKeysOfTable("StageBadge")) _badges.push_back({.id = id});
  // The callback holds this, so the object must stay at its address while the connection lasts.
  _synced = world.get<PlayerSync>().onChange("stageBadgeInfo", [this](const Value& data) { sync(data); });
}

void StageBadges::sync(const Value& data) {
  for (StageBadge& badge : _badges) {
    // Only a locked badge changes, so one that is already kUnlockNotSee keeps that status.
    if (badge.status == BadgeStatus::kLock && data["badgeTaken"].has(badge.id)) badge.status = BadgeStatus::kUnlock;
    badge.hasGotReward |= data["rewarded"].has(badge.id);
  }
}

StageBadge* StageBadges::getBadgeById(std::string_view id) {
  const auto found = std::ranges::find_if(_badges, [&](const StageBadge& badge) { return badge.id == id; });
  return found == _badges.end() ? nullptr : &*found;
}

bool StageBadges::canShow() const {
  if (_badges.empty()) return false;
  if (std::ranges::any_of(_badges, [](const StageBadge& badge) { return !badge.hasGotReward; })) return true;
  const Stages& stages = _world.get<Stages>();
  const auto last = _world.config().row<"StageBadge">(_badges.back().id);
  const BaseStagePoint* point = stages.getPointById(last["Condition"]["STAGE"].view());
  const auto further = _world.config().constant("Stage_BadgeCollection").asInt();
  // If the last badge belongs to map 8 and the constant is 2, the badges stay until map 10 is
  // passed. An unknown point falls back to map 1, and a map number past the end keeps them shown.
  const BaseStageMap* map =
      stages.getStage(StageType::kMain)->getMapByIndex(point ? point->getOwner().getIndex() + further : 1);
  return !map || !map->isPass();
}

}  // namespace qel
