/*
 * Joins the shared StageBadges model with notes kept on the device. The server's "stageBadgeInfo"
 * data fills the list of newly earned badges, while the notes decide whether an unlocked badge
 * counts as unseen. getBadgeList() writes that unseen status into the model, and
 * resetBadgesStatus() acts only on badges that already carry it.
 */
#include "qel/gameplay/stage/controller/StageBadgeSystem.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/stage/service/StageService.h"
#include "qel/launch/api.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

StageBadgeSystem::StageBadgeSystem(Client& client) : Actor(client) {
  mapEvent(EVT_ENTER_GAME, [this](const None&) { _playing = true; });
  keep(world().get<PlayerSync>().onChange("stageBadgeInfo", [this](const Value& data) {
    for (const auto& [id, when] : data["badgeTaken"].members()) {
      // emplace() stands first in the condition below, so badges sent before the game is entered
      // are remembered too and aren't reported when the same data comes again.
      const StageBadge* badge = badges().getBadgeById(id);
      // The server sends all badges at login; these are not new, nor is the first one, which everybody gets.
      if (_known.emplace(id).second && _playing && badge && badge != &badges().getBadgeList().front())
        _new.emplace_back(id);
    }
  }));
}

const std::vector<StageBadge>& StageBadgeSystem::getBadgeList() {
  // This changes the shared model, so hasRedPoint() meets kUnlockNotSee as well; it excludes only
  // kLock and therefore counts both unlocked states.
  for (StageBadge& badge : badges().getBadgeList())
    if (badge.status == BadgeStatus::kUnlock && !notesOf(client()).boolean(badge.id))
      badge.status = BadgeStatus::kUnlockNotSee;
  return badges().getBadgeList();
}

void StageBadgeSystem::resetBadgesStatus() {
  for (StageBadge& badge : badges().getBadgeList()) {
    if (badge.status != BadgeStatus::kUnlockNotSee) continue;
    // The note must be written along with the status, or the next getBadgeList() would mark the
    // badge as unseen again.
    notesOf(client()).set(badge.id, true);
    badge.status = BadgeStatus::kUnlock;
  }
}

bool StageBadgeSystem::hasRedPoint() const {
  const auto& all = badges().getBadgeList();
  return std::ranges::any_of(
      all, [](const StageBadge& badge) { return badge.status != BadgeStatus::kLock && !badge.hasGotReward; });
}

Rewards StageBadgeSystem::getRewardList() const {
  std::vector<Rewards> all;
  for (const StageBadge& badge : badges().getBadgeList())
    all.push_back(
        world().get<RewardSystem>().getContent(world().config().row<"StageBadge">(badge.id)["Reward"].text()));
  return RewardSystem::mergeRewards(all);
}

void StageBadgeSystem::requestGetBadgeReward(const std::string& badge, std::function<void(const Rewards&)> done) {
  get<StageService>().ask(
      protocol::stage::kGetBadgeReward, {badge},
      bind([done = std::move(done)](const protocol::develop::GivenBack& given) { done(given.reward.read()); }));
}

}  // namespace qel
