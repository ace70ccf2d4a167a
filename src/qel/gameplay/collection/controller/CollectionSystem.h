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

/// The player has made a food for a hero.
inline constexpr Event<HeroChanged> EVT_COLLECT_UNLOCKFAVOR_SUCC{"EVT_COLLECT_UNLOCKFAVOR_SUCC"};

/// The collection for the screens: its red points and its requests.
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
  /// Whether the hero can be composed, or has a secret, a story or a birthday gift for the player.
  bool hasHeroNews(std::string_view heroId) const;

  // --- of all heroes: true when it is true of at least one
  bool isHasCanComposeHero() const { return isTrueOfAny(&CollectionSystem::isHeroCanCompose); }
  bool isCanGetSecretReward() const { return isTrueOfAny(&CollectionSystem::isHeroCanGetSecretReward); }
  bool isHasStoryUnlock() const { return isTrueOfAny(&CollectionSystem::isHeroStoryCanUnlock); }
  bool isHasPhaseCanUnlock() const { return isTrueOfAny(&CollectionSystem::isHeroPhaseCanUnlock); }
  bool hasPictureNews() const { return isTrueOfAny(&CollectionSystem::hasHeroNews); }
  bool isHasTeamReward() const;
  /// Whether a hero of this file has a birthday gift for the player.
  bool checkFileSubRedpoint(const CollectionFile& file) const;
  bool checkFilesRedpoint() const;
  bool hasRedPoint() const;

  /// How many heroes of the collection the player has, for example "12/18".
  std::string getCollectHeroProgress() const;
  /// The share of all secrets that the player knows, from 0 to 1.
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
  bool isTrueOfAny(bool (CollectionSystem::*isTrueOf)(std::string_view heroId) const) const;
  /// Returns a callback that shows the rewards of a request.
  std::function<void(const protocol::collection::Given&)> showRewards();
};

}  // namespace qel
