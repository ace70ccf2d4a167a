// The Scrapbook: Treats, secrets, stories, birthdays, old scenes and the prizes of teams.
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

const std::string kCollect = kDevelop + "collectInfo.";

std::string heroPage(std::string_view heroId, std::string_view field) {
  return kCollect + "heroes." + std::string(heroId) + "." + std::string(field);
}

int refusalFor(CollectLockType status) {
  return status == CollectLockType::kCanUnlock ? 0
         : status == CollectLockType::kUnlock  ? kAlreadyDone
                                               : kConditionMissing;
}

Answer rewarded(PlayerData& player, std::string_view rewardId) {
  return Value::map({{"rewards", giveReward(player, rewardId)}});
}

Answer makeTreat(Request request, const HeroCollectionState& hero) {
  const std::string food = request.params["phaseId"].text();
  const GrowthStep step = hero.foodStep(food);
  if (const int code = step.refusal ? step.refusal : spend(request.player, step.costs)) return Answer::refuse(code);
  request.player.set(heroPage(hero.getHeroId(), "foods." + food), 1);
  return {};
}

Answer takeSecret(Request request, const HeroCollectionState& hero) {
  const std::string secret = request.params["secretId"].text();
  if (const int code = refusalFor(hero.getSecretStatus(secret))) return Answer::refuse(code);
  request.player.set(heroPage(hero.getHeroId(), "secrets." + secret), 1);
  return rewarded(request.player, request.player.world().config().constant("Collect_SecretReward").view());
}

Answer openStory(Request request, const HeroCollectionState& hero) {
  const std::string story = request.params["storyId"].text();
  if (const int code = refusalFor(hero.getStoryStatus(story))) return Answer::refuse(code);
  request.player.set(heroPage(hero.getHeroId(), "stories." + story), 1);
  return rewarded(request.player, request.player.world().config().constant("Collect_StoryReward").view());
}

Answer takeBirthdayGift(Request request, const HeroCollectionState& hero) {
  if (!hero.canGetBirthdayGift()) return Answer::refuse(kConditionMissing);
  const TimeUtil& time = request.player.world().get<TimeUtil>();
  request.player.set(heroPage(hero.getHeroId(), "birthday"),
                     time.remoteDate(time.now() - TimeUtil::kResetSeconds).year);
  return rewarded(request.player, hero.getConfig()["BirthdayReward"].view());
}

Answer takeGroupReward(Request request, const Collection& book) {
  const CollectionTeam* group = book.getGroupById(request.params["groupId"].text());
  const auto star = request.params["star"].integer();
  if (!group) return Answer::refuse(kBadRequest);
  if (const int code = refusalFor(book.getRewardStatus(*group, star))) return Answer::refuse(code);
  request.player.set(kCollect + "groups." + group->id + ".rewards." + std::to_string(star), 1);
  for (const Value& step : group->getReward().items())
    if (step["star"].integer() == star) return rewarded(request.player, step["reward"].view());
  return Answer::refuse(kBadRequest);
}

Answer openMemory(Request request, const Collection& book) {
  const CollectionMemory* memory = book.getMemoryById(request.params["memoryId"].text());
  if (!memory) return Answer::refuse(kBadRequest);
  if (const int code = refusalFor(book.getMemoryStatus(*memory))) return Answer::refuse(code);
  request.player.set(kCollect + "memories." + memory->id, 1);
  return {};
}

Answer exchangeFood(Request request, const Collection&) {
  const int amount = timesOf(request.params, "amount", FoodExchange::kMost), way = timesOf(request.params, "way", 9);
  const FoodExchange exchange(request.player.world());
  const std::string id = request.params["id"].text();
  const Amounts price = exchange.price(id, way, amount);
  if (!amount || price.empty()) return Answer::refuse(kBadRequest);
  return trade(request.player, price, Amounts{{id, amount}});
}

}  // namespace

namespace features {

void collection(Server& server) {
  const auto handle = [&](int opcode, const char* function, std::function<Answer(Request, const Collection&)> work) {
    server.handle(opcode, [function, work = std::move(work)](Request request) {
      World& world = request.player.world();
      return SystemKeeper(world).isUnlock(function) ? work(request, world.get<Collection>()) : Answer::refuse(kLocked);
    });
  };
  const auto handleHero = [&](int opcode, std::function<Answer(Request, const HeroCollectionState&)> work) {
    handle(opcode, "Collect_Photograph", [work = std::move(work)](Request request, const Collection& book) {
      const HeroCollectionState* hero = book.getHeroState(request.params["heroId"].text());
      return hero ? work(request, *hero) : Answer::refuse(kBadRequest);
    });
  };
  handleHero(kUnlockFavor, makeTreat);
  handleHero(kSecretReward, takeSecret);
  handleHero(kUnlockStory, openStory);
  handleHero(kBirthdayGift, takeBirthdayGift);
  handle(kGroupReward, "Collect_Collection", takeGroupReward);
  handle(kOpenMemory, "Collect_Memory", openMemory);
  handle(kExchangeFood, "Collect_Photograph", exchangeFood);
}

}  // namespace features
}  // namespace qel
