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

/// What the Scrapbook keeps of one hero: the Treats that it was given, its secrets, its stories, its birthday.
///
/// A hero's quality opens one phase after another, each with three Treats. All three together tell a secret; stars open
/// its stories.
class HeroCollectionState {
 public:
  HeroCollectionState(World& world, std::string heroId);

  const std::string& getHeroId() const { return _heroId; }
  /// The row of "CollectHero".
  RowOf<"CollectHero"> getConfig() const { return _config; }

  // --- favour; phases count from 1
  int getMaxPhase() const { return static_cast<int>(_config["Phase"].size()); }
  /// The last one that quality has opened.
  int getCurPhase() const;
  bool isPhaseDone(int phase) const;
  bool getCurPhaseDone() const { return isPhaseDone(getCurPhase()); }
  int getDonePhases() const;
  bool isFullFavor() const { return getDonePhases() == getMaxPhase(); }
  /// Of one Treat, a row of "CollectPhase".
  CollectLockType getPhaseStatusById(std::string_view foodId) const;
  GrowthStep foodStep(std::string_view foodId) const;
  /// Some Treat can be made right now.
  bool canUnlockPhase() const;

  // --- secrets and stories, in the order of the row
  CollectLockType getSecretStatus(std::string_view secretId) const;
  CollectLockType getStoryStatus(std::string_view storyId) const;
  /// Which stars the story asks for.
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
