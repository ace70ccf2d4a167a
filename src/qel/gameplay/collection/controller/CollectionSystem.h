#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/collection.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/collection/model/Collection.h"
#include "qel/gameplay/develop/Events.h"

namespace qel {

/// A Treat has been made.
inline constexpr Event<HeroChanged> EVT_COLLECT_UNLOCKFAVOR_SUCC{"EVT_COLLECT_UNLOCKFAVOR_SUCC"};

/// The Scrapbook for the screens: where something waits, and the requests for it.
class CollectionSystem : public Actor {
 public:
  using Actor::Actor;
  Collection& getCollection() const { return world().get<Collection>(); }

  // --- of one hero
  bool isHeroCanCompose(std::string_view heroId) const;
  bool isHeroCanGetSecretReward(std::string_view heroId) const;
  bool isHeroStoryCanUnlock(std::string_view heroId) const;
  bool isHeroPhaseCanUnlock(std::string_view heroId) const;
  bool isMainTeamById(std::string_view heroId) const;
  /// Any of the first three, or a birthday.
  bool hasHeroNews(std::string_view heroId) const;

  // --- of all together: true when it is true of somebody
  bool isHasCanComposeHero() const { return any(&CollectionSystem::isHeroCanCompose); }
  bool isCanGetSecretReward() const { return any(&CollectionSystem::isHeroCanGetSecretReward); }
  bool isHasStoryUnlock() const { return any(&CollectionSystem::isHeroStoryCanUnlock); }
  bool isHasPhaseCanUnlock() const { return any(&CollectionSystem::isHeroPhaseCanUnlock); }
  bool hasPictureNews() const { return any(&CollectionSystem::hasHeroNews); }
  bool isHasTeamReward() const;
  /// Somebody of the school has a birthday.
  bool checkFileSubRedpoint(const CollectionFile& file) const;
  bool checkFilesRedpoint() const;
  bool hasRedPoint() const;

  /// "12/18"
  std::string getCollectHeroProgress() const;
  /// From 0 to 1.
  double getSecretCollectProgress() const;
  struct AttrLine {
    std::string attrName, attrNum;
  };
  /// What a row of "SkillAttrEffect" gives, line by line.
  std::vector<AttrLine> getFoodAttrDesc(std::string_view effectId) const;

  void requestHeroesRank();
  void requestUnlockFavor(const std::string& heroId, const std::string& phaseId);
  void requestSecretReward(const std::string& heroId, const std::string& secretId);
  void requestUnlockStory(const std::string& heroId, const std::string& storyId);
  void requestBirthdayGift(const std::string& heroId);
  void requestGroupReward(const std::string& groupId, std::int64_t star);
  void requestOpenMemory(const std::string& memoryId, std::function<void()> done);
  void requestExchangeFood(const std::string& foodId, int way, int amount, std::function<void()> done);

 private:
  bool any(bool (CollectionSystem::*holds)(std::string_view heroId) const) const;
  /// Shows what came of it.
  std::function<void(const protocol::collection::Given&)> showRewards();
};

}  // namespace qel
