/*
 * Answers the screens' questions about the collection and sends their requests to the server. The
 * questions keep no state here: each reads Collection, and some also HeroList or Bag, at the
 * moment of the call. Checks of one hero are the building blocks, which the checks over all
 * heroes, teams and files combine up to hasRedPoint(). Requests go through DevelopService, and
 * what follows them, such as an event, a popup of rewards or the caller's callback, waits for the
 * answer.
 */
#include "qel/gameplay/collection/controller/CollectionSystem.h"

#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "protocol/collection.h"
#include "qel/base/Then.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/DevelopService.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

using namespace protocol::collection;

// Takes one of the checks of a single hero as a member pointer and stops at the first hero that
// passes. With no heroes the result is false.
bool CollectionSystem::isTrueOfAny(bool (CollectionSystem::*isTrueOf)(std::string_view heroId) const) const {
  const auto& heroes = getCollection().getHeroStates();
  return std::ranges::any_of(heroes, [&](const auto& hero) { return (this->*isTrueOf)(hero.first); });
}

// True only for a hero of the collection whom the player does not have yet and whose whole
// composing cost is in the bag. The cost is worked out last, after the two simpler tests have
// passed.
bool CollectionSystem::isHeroCanCompose(std::string_view heroId) const {
  return getCollection().getHeroState(heroId) && !world().get<HeroList>().hasHero(heroId) &&
         world().get<Bag>().covers({HeroGrowth(world()).composeCost(heroId)});
}

bool CollectionSystem::isHeroCanGetSecretReward(std::string_view heroId) const {
  const HeroCollectionState* hero = getCollection().getHeroState(heroId);
  return hero && hero->canGetSecretReward();
}
bool CollectionSystem::isHeroStoryCanUnlock(std::string_view heroId) const {
  const HeroCollectionState* hero = getCollection().getHeroState(heroId);
  return hero && hero->canUnlockStory();
}
bool CollectionSystem::isHeroPhaseCanUnlock(std::string_view heroId) const {
  const HeroCollectionState* hero = getCollection().getHeroState(heroId);
  return hero && hero->canUnlockPhase();
}
bool CollectionSystem::isMainTeamById(std::string_view heroId) const {
  const Hero* hero = world().get<HeroList>().getHeroById(heroId);
  return hero && hero->getBattlePos() > 0;
}
// A phase that can be unlocked does not count here, so it does not light the red point of the
// pictures either; ask isHeroPhaseCanUnlock() for that.
bool CollectionSystem::hasHeroNews(std::string_view heroId) const {
  const HeroCollectionState* hero = getCollection().getHeroState(heroId);
  return hero && (hero->canGetSecretReward() || hero->canUnlockStory() || hero->canGetBirthdayGift() ||
                  isHeroCanCompose(heroId));
}

bool CollectionSystem::isHasTeamReward() const {
  const auto& groups = getCollection().getGroupList();
  return std::ranges::any_of(groups, [this](const CollectionTeam& group) { return getCollection().hasReward(group); });
}

bool CollectionSystem::checkFileSubRedpoint(const CollectionFile& file) const {
  return std::ranges::any_of(file.heroes, [this](const std::string& id) {
    // A file may name a hero without a state in the collection; such a hero counts as having no
    // gift.
    const HeroCollectionState* hero = getCollection().getHeroState(id);
    return hero && hero->canGetBirthdayGift();
  });
}
bool CollectionSystem::checkFilesRedpoint() const {
  const auto& files = getCollection().getFileList();
  return std::ranges::any_of(files, [this](const auto& file) { return checkFileSubRedpoint(*file); });
}

// News of a page counts only once that page is unlocked; otherwise a red point would lead the
// player to a page he can't open yet. Since || stops at the first hit, the later pages are then
// not checked.
bool CollectionSystem::hasRedPoint() const {
  const SystemKeeper keeper(world());
  return (keeper.isUnlock("Collect_Photograph") && hasPictureNews()) ||
         (keeper.isUnlock("Collect_Collection") && isHasTeamReward()) ||
         (keeper.isUnlock("Collect_File") && checkFilesRedpoint());
}

std::string CollectionSystem::getCollectHeroProgress() const {
  const auto& all = getCollection().getHeroStates();
  const auto owned =
      std::ranges::count_if(all, [this](const auto& hero) { return world().get<HeroList>().hasHero(hero.first); });
  return std::to_string(owned) + "/" + std::to_string(all.size());
}

// Adds up over all heroes before dividing, so a hero with many secrets weighs more: 1 of 2 and 2
// of 8 known give 3 / 10 = 0.3, not the mean of the two shares. With no secrets at all the result
// is 0 instead of a division by zero.
double CollectionSystem::getSecretCollectProgress() const {
  double known = 0, all = 0;
  for (const auto& [id, hero] : getCollection().getHeroStates()) {
    known += hero.getSecretCount();
    all += static_cast<double>(hero.getConfig()["Secret"].size());
  }
  return all > 0 ? known / all : 0;
}

std::vector<CollectionSystem::AttrLine> CollectionSystem::getFoodAttrDesc(std::string_view effectId) const {
  std::vector<AttrLine> lines;
  const auto effect = AttrEffectFormula::getAttrMapByEffectId(world().config(), effectId, 1);
  // An effect that is not found gives an empty list, not an error.
  if (!effect) return lines;
  const std::string_view target = effect->config["Target"].view();
  std::string whom = text(world().config().constant("Arti_Range_Text")[target].view());
  // For a target that starts with "SECT", the looked-up text is only the name that goes into a
  // longer phrase. The result stands before each attribute of the effect.
  if (target.starts_with("SECT")) whom = text("Collect_School", Value::map({{"sect", whom}}));
  for (const auto& attr : effect->attrList) {
    const auto shown = HeroAttrTypeConfig::changeAttrForShow(world().strings(), attr.attrType, attr.attrNum);
    lines.push_back({whom + ": " + shown.name, shown.number});
  }
  return lines;
}

void CollectionSystem::requestHeroesRank() {
  get<DevelopService>().ask(protocol::develop::kHeroesRank, {}, {}, {}, Service::Waiting::Hidden);
}

// savePlayerCombat() must come before the request, so that it still sees the state before the
// unlock; requestOpenMemory() keeps the same order. The callback copies heroId, because it runs
// after this method has returned, when the caller's string may be gone.
void CollectionSystem::requestUnlockFavor(const std::string& heroId, const std::string& phaseId) {
  get<DevelopSystem>().savePlayerCombat();
  get<DevelopService>().ask(kUnlockFavor, {heroId, phaseId},
                            bind([=, this](const Nothing&) { dispatch(EVT_COLLECT_UNLOCKFAVOR_SUCC, {heroId}); }));
}

// The four requests that answer with rewards share this callback, so a change to the popup here
// reaches the secret, story, birthday and group rewards alike.
std::function<void(const protocol::collection::Given&)> CollectionSystem::showRewards() {
  return bind(
      [this](const protocol::collection::Given& given) { popup(kGetRewardView, {.rewards = given.rewards.read()}); });
}
void CollectionSystem::requestSecretReward(const std::string& heroId, const std::string& secretId) {
  get<DevelopService>().ask(kSecretReward, {heroId, secretId}, showRewards());
}
void CollectionSystem::requestUnlockStory(const std::string& heroId, const std::string& storyId) {
  get<DevelopService>().ask(kUnlockStory, {heroId, storyId}, showRewards());
}
void CollectionSystem::requestBirthdayGift(const std::string& heroId) {
  get<DevelopService>().ask(kBirthdayGift, {heroId}, showRewards());
}
void CollectionSystem::requestGroupReward(const std::string& groupId, std::int64_t star) {
  get<DevelopService>().ask(kGroupReward, {groupId, star}, showRewards());
}

// The caller's callback takes no arguments, so it learns that the answer came but not what it
// held; new state has to be read from the model.
void CollectionSystem::requestOpenMemory(const std::string& memoryId, std::function<void()> done) {
  get<DevelopSystem>().savePlayerCombat();
  get<DevelopService>().ask(kOpenMemory, {memoryId}, bind(then(std::move(done))));
}

void CollectionSystem::requestExchangeFood(const std::string& foodId, int way, int amount, std::function<void()> done) {
  get<DevelopService>().ask(kExchangeFood, {foodId, way, amount}, bind(then(std::move(done))));
}

}  // namespace qel
