/*
 * Derives the status of a hero's foods, secrets, stories and birthday gift from three sources: the
 * config row, the data given by synchronize() and the live hero. A status is mostly found in the
 * same order: what is stored counts as unlocked, then the condition decides between ready and
 * locked. Nothing is cached, so answers follow the hero's growth at once, but stored progress is
 * as recent as the last synchronize().
 */
#include "qel/gameplay/collection/model/HeroCollectionState.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"

namespace qel {

using namespace protocol::develop;

namespace {

/// The position of `id` in the list, from 0; -1 when it is missing.
int placeOf(const Value& ids, std::string_view id) {
  for (std::size_t i = 0; i < ids.size(); ++i)
    if (ids.at(i).view() == id) return static_cast<int>(i);
  return -1;
}

}  // namespace

// The row is looked up with the member `_heroId`, which is declared before `_config`, as the
// parameter has been moved from.
HeroCollectionState::HeroCollectionState(World& world, std::string heroId)
    : _world(world), _heroId(std::move(heroId)), _config(world.config().requireRow<"CollectHero">(_heroId)) {}

// Null while the player doesn't own the hero; callers test for it.
const Hero* HeroCollectionState::hero() const { return _world.get<HeroList>().getHeroById(_heroId); }

int HeroCollectionState::getCurPhase() const {
  // Stops at the first phase whose quality isn't reached. With demands of 20, 40 and 60, a hero of
  // quality 40 has 2 phases open. Without the hero it stays 0.
  int open = 0;
  while (hero() && open < getMaxPhase() && hero()->getQuality() >= phase(open + 1)["quality"].integer()) ++open;
  return open;
}

bool HeroCollectionState::isPhaseDone(int number) const {
  // getCurPhaseDone() passes 0 when no phase is open; the test keeps that from becoming an index
  // below zero.
  if (number < 1 || number > getMaxPhase()) return false;
  const auto foods = phase(number)["id"].items();
  return std::ranges::all_of(foods, [this](const Value& food) { return _data["foods"].has(food.view()); });
}

int HeroCollectionState::getDonePhases() const {
  int done = 0;
  for (int number = 1; number <= getMaxPhase(); ++number) done += isPhaseDone(number);
  return done;
}

int HeroCollectionState::phaseOf(std::string_view foodId) const {
  for (int number = 1; number <= getMaxPhase(); ++number)
    if (placeOf(phase(number)["id"], foodId) >= 0) return number;
  return 0;
}

CollectLockType HeroCollectionState::getPhaseStatusById(std::string_view foodId) const {
  if (_data["foods"].has(foodId)) return CollectLockType::kUnlock;
  const int number = phaseOf(foodId);
  // phaseOf() gives 0 for a food of another hero, and 0 would pass the comparison with the current
  // phase, hence the first test.
  return number > 0 && number <= getCurPhase() ? CollectLockType::kCanUnlock : CollectLockType::kLock;
}

GrowthStep HeroCollectionState::foodStep(std::string_view foodId) const {
  if (phaseOf(foodId) == 0) return {{}, kBadRequest};
  GrowthStep step;
  for (const Value& cost : _world.config().row<"CollectPhase">(foodId)["Cost"].items())
    step.costs.push_back({cost["id"].text(), cost["amount"].integer()});
  const CollectLockType status = getPhaseStatusById(foodId);
  // Ownership is tested first: without the hero no phase is open, so the reason would otherwise
  // read as locked. A refusal of 0 means none. The costs are filled in even for a refused step.
  step.refusal = !hero()                                 ? kHeroNotOwned
                 : status == CollectLockType::kUnlock    ? kAlreadyDone
                 : status == CollectLockType::kCanUnlock ? 0
                                                         : kLocked;
  return step;
}

bool HeroCollectionState::canUnlockPhase() const {
  // Phases above the current one are left out, as their foods would be refused anyway.
  for (int number = 1; number <= getCurPhase(); ++number)
    for (const Value& food : phase(number)["id"].items())
      if (foodStep(food.view()).possible(_world.get<Bag>())) return true;
  return false;
}

CollectLockType HeroCollectionState::getSecretStatus(std::string_view secretId) const {
  if (_data["secrets"].has(secretId)) return CollectLockType::kUnlock;
  const int place = placeOf(_config["Secret"], secretId);
  // Secrets and phases run in parallel: the secret at place 2 needs phase 3.
  return place >= 0 && isPhaseDone(place + 1) ? CollectLockType::kCanUnlock : CollectLockType::kLock;
}

int HeroCollectionState::getStoryStar(std::string_view storyId) const {
  // An unknown story falls back to the first entry of the constant instead of an index of -1.
  return _world.config()
      .constant("Collect_StoryStar")
      .at(static_cast<std::size_t>(std::max(placeOf(_config["Story"], storyId), 0)))
      .asInt();
}

CollectLockType HeroCollectionState::getStoryStatus(std::string_view storyId) const {
  if (_data["stories"].has(storyId)) return CollectLockType::kUnlock;
  // The place is tested separately, because getStoryStar() answers even for a story that isn't
  // this hero's.
  return placeOf(_config["Story"], storyId) >= 0 && hero() && hero()->getStar() >= getStoryStar(storyId)
             ? CollectLockType::kCanUnlock
             : CollectLockType::kLock;
}

bool HeroCollectionState::canGetSecretReward() const {
  const auto secrets = _config["Secret"].items();
  return std::ranges::any_of(
      secrets, [this](const Value& id) { return getSecretStatus(id.view()) == CollectLockType::kCanUnlock; });
}

bool HeroCollectionState::canUnlockStory() const {
  const auto stories = _config["Story"].items();
  return std::ranges::any_of(
      stories, [this](const Value& id) { return getStoryStatus(id.view()) == CollectLockType::kCanUnlock; });
}

int HeroCollectionState::getSecretCount() const { return static_cast<int>(_data["secrets"].size()); }

/// Compares the birthday with the server's date. Days begin at 05:00.
bool HeroCollectionState::isBirthday() const {
  const TimeUtil& time = _world.get<TimeUtil>();
  // Moving the clock back by the reset time makes 03:00 on the 5th still count as the 4th.
  const DateTime today = time.remoteDate(time.now() - TimeUtil::kResetSeconds);
  return today.month == _config["BirthdayMonth"].integer() && today.day == _config["BirthdayDay"].integer();
}

bool HeroCollectionState::canGetBirthdayGift() const {
  const TimeUtil& time = _world.get<TimeUtil>();
  // The stored number is the year of the last gift, so a gift taken this year blocks the next
  // until the year changes. The year is taken from the same shifted clock as the birthday.
  return hero() && isBirthday() &&
         _data["birthday"].integer() < time.remoteDate(time.now() - TimeUtil::kResetSeconds).year;
}

}  // namespace qel
