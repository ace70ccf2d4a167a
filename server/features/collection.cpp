// The collection, which players know as the Album: foods, secrets, stories and birthdays of heroes, memories, and
// rewards for groups of heroes.
#include "protocol/collection.h"

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/collection/model/Collection.h"
#include "qel/gameplay/collection/model/FoodExchange.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "server/core/Goods.h"
#include "server/core/Server.h"

namespace qel {
namespace {

using namespace protocol::collection;
using namespace protocol::develop;

// The dot at the end lets field names be appended directly.
const std::string kCollectionPath = kDevelop + "collectInfo.";

// The field may itself be a path: "foods." and a phase id lead to one entry in the hero's foods.
std::string heroDataPath(std::string_view heroId, std::string_view field) {
  return kCollectionPath + "heroes." + std::string(heroId) + "." + std::string(field);
}

// The result 0 means that the request may go on, so callers can test it as a condition. Any status
// other than the two named here counts as a missing condition.
int refusalFor(CollectLockType status) {
  return status == CollectLockType::kCanUnlock ? 0
         : status == CollectLockType::kUnlock  ? kAlreadyDone
                                               : kConditionMissing;
}

Given giveAndReport(PlayerData& player, std::string_view rewardId) { return {giveReward(player, rewardId)}; }

// A refusal of the step comes before spending, so a refused request costs nothing. The food is
// marked only after the costs are paid.
int makeFood(PlayerData& player, const HeroCollectionState& hero, const MakeFood& asked) {
  const GrowthStep step = hero.foodStep(asked.phaseId);
  if (const int code = step.refusal ? step.refusal : spend(player, step.costs)) return code;
  player.set(heroDataPath(hero.getHeroId(), "foods." + asked.phaseId), 1);
  return 0;
}

// The reward is one constant for all heroes and secrets; the hero matters for the status and the
// path of the mark.
AnswerTo<Given> takeSecret(PlayerData& player, const HeroCollectionState& hero, const TakeSecret& asked) {
  if (const int code = refusalFor(hero.getSecretStatus(asked.secretId))) return code;
  player.set(heroDataPath(hero.getHeroId(), "secrets." + asked.secretId), 1);
  return giveAndReport(player, player.world().config().constant("Collect_SecretReward").view());
}

// This works like takeSecret(), with a status, a path and a constant of its own.
AnswerTo<Given> openStory(PlayerData& player, const HeroCollectionState& hero, const OpenStory& asked) {
  if (const int code = refusalFor(hero.getStoryStatus(asked.storyId))) return code;
  player.set(heroDataPath(hero.getHeroId(), "stories." + asked.storyId), 1);
  return giveAndReport(player, player.world().config().constant("Collect_StoryReward").view());
}

AnswerTo<Given> takeBirthdayGift(PlayerData& player, const HeroCollectionState& hero, const OneHero&) {
  if (!hero.canGetBirthdayGift()) return kConditionMissing;
  const TimeUtil& time = player.world().get<TimeUtil>();
  // The year is stored rather than a plain mark, since a birthday comes back. Subtracting the
  // reset time makes the hours before the daily reset belong to the day before: early on 1 January
  // the old year is still stored.
  player.set(heroDataPath(hero.getHeroId(), "birthday"), time.remoteDate(time.now() - TimeUtil::kResetSeconds).year);
  return giveAndReport(player, hero.getConfig()["BirthdayReward"].view());
}

// An unknown group is refused before its status is asked, because the status needs the group
// itself. Each star of a group has its own mark, so its rewards are taken one by one.
AnswerTo<Given> takeGroupReward(PlayerData& player, const Collection& collection, const TakeGroupReward& asked) {
  const CollectionTeam* group = collection.getGroupById(asked.groupId);
  if (!group) return kBadRequest;
  if (const int code = refusalFor(collection.getRewardStatus(*group, asked.star))) return code;
  player.set(kCollectionPath + "groups." + group->id + ".rewards." + std::to_string(asked.star), 1);
  for (const Value& step : group->getReward().items())
    if (step["star"].integer() == asked.star) return giveAndReport(player, step["reward"].view());
  return kBadRequest;
}

// A memory brings no reward, so the answer is a plain code, with 0 for success.
int openMemory(PlayerData& player, const Collection& collection, const OpenMemory& asked) {
  const CollectionMemory* memory = collection.getMemoryById(asked.memoryId);
  if (!memory) return kBadRequest;
  if (const int code = refusalFor(collection.getMemoryStatus(*memory))) return code;
  player.set(kCollectionPath + "memories." + memory->id, 1);
  return 0;
}

AnswerTo<Given> exchangeFood(PlayerData& player, const Collection&, const ExchangeFood& asked) {
  // A client may leave out both fields, which means one piece by the first way.
  const int amount = static_cast<int>(asked.amount.value_or(1)), way = static_cast<int>(asked.way.value_or(1));
  const Amounts price = FoodExchange(player.world()).price(asked.id, way, amount);
  // An empty price means that there is no such exchange. It must be refused here, or trade() would
  // be asked to give the food for nothing.
  if (amount > FoodExchange::kMost || price.empty()) return kBadRequest;
  return trade(player, price, Amounts{{asked.id, amount}});
}

/// Handles a request about a part of the collection, unless this part is locked. `function` is the row of
/// "UnlockSystem" that unlocks it.
template <class Params, class Reply, class Handler>
void handleUnlocked(Server& server, const Ask<Params, Reply>& ask, const char* function, Handler handler) {
  // The handler and the pointer are copied into the lambda, which outlives this call. The text
  // behind `function` is not copied, so pass a string literal.
  server.handle(ask, [=](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
    // The lock is checked on each request, not at registration, so a part opens for a player as
    // soon as he unlocks it.
    if (!SystemKeeper(player.world()).isUnlock(function)) return kLocked;
    return handler(player, player.world().get<Collection>(), asked);
  });
}

// Adds the search for the hero to handleUnlocked(). A locked part is refused first, then an
// unknown hero, so handlers get a valid state and need no null check. `Params` must have a heroId.
template <class Params, class Reply, class Handler>
void handleForHero(Server& server, const Ask<Params, Reply>& ask, Handler handler) {
  handleUnlocked(server, ask, "Collect_Photograph",
                 [=](PlayerData& player, const Collection& collection, const Params& asked) -> AnswerTo<Reply> {
                   const HeroCollectionState* hero = collection.getHeroState(asked.heroId);
                   if (!hero) return kBadRequest;
                   return handler(player, *hero, asked);
                 });
}

}  // namespace

namespace features {

// Requests about one hero share the lock "Collect_Photograph". Exchanging food names the same lock
// itself, because it has no hero and so cannot go through handleForHero().
void collection(Server& server) {
  handleForHero(server, kUnlockFavor, makeFood);
  handleForHero(server, kSecretReward, takeSecret);
  handleForHero(server, kUnlockStory, openStory);
  handleForHero(server, kBirthdayGift, takeBirthdayGift);
  handleUnlocked(server, kGroupReward, "Collect_Collection", takeGroupReward);
  handleUnlocked(server, kOpenMemory, "Collect_Memory", openMemory);
  handleUnlocked(server, kExchangeFood, "Collect_Photograph", exchangeFood);
}

}  // namespace features
}  // namespace qel
