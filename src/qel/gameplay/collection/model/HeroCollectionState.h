#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/GrowthStep.h"

namespace qel {

class Hero;
class World;

enum class CollectLockType { kLock = 0, kCanUnlock = 1, kUnlock = 2 };

/// What the collection knows about one hero: the foods made for it, its secrets, stories and birthday.
///
/// A hero's quality opens one phase after another, each with three foods. The three foods of a phase unlock a secret;
/// the hero's stars unlock its stories.
class HeroCollectionState {
 public:
  HeroCollectionState(World& world, std::string heroId);

  const std::string& getHeroId() const { return _heroId; }
  /// The row of "CollectHero".
  RowOf<"CollectHero"> getConfig() const { return _config; }

  // --- favour; phases count from 1
  int getMaxPhase() const { return static_cast<int>(_config["Phase"].size()); }
  /// The last phase that the hero's quality has opened; 0 for none.
  int getCurPhase() const;
  bool isPhaseDone(int phase) const;
  bool getCurPhaseDone() const { return isPhaseDone(getCurPhase()); }
  int getDonePhases() const;
  bool isFullFavor() const { return getDonePhases() == getMaxPhase(); }
  /// The status of one food, a row of "CollectPhase".
  CollectLockType getPhaseStatusById(std::string_view foodId) const;
  GrowthStep foodStep(std::string_view foodId) const;
  /// Whether the player can make a food for this hero right now.
  bool canUnlockPhase() const;

  // --- secrets and stories, in the order of the row
  CollectLockType getSecretStatus(std::string_view secretId) const;
  CollectLockType getStoryStatus(std::string_view storyId) const;
  /// The stars that the hero needs for this story.
  int getStoryStar(std::string_view storyId) const;
  bool canGetSecretReward() const;
  bool canUnlockStory() const;
  int getSecretCount() const;

  // --- birthday
  bool isBirthday() const;
  bool canGetBirthdayGift() const;

  void synchronize(const Value& data) { _data = data; }

 private:
  const Hero* hero() const;
  int phaseOf(std::string_view foodId) const;
  const Value& phase(int number) const { return _config["Phase"].at(static_cast<std::size_t>(number - 1)); }

  World& _world;
  std::string _heroId;
  RowOf<"CollectHero"> _config;
  Value _data;
};

}  // namespace qel
