// Requests about event points, small pictures that players find on their screens, and about the flowerpot and the egg
// among them.
#include "protocol/eventpoints.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Purchases.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/eventpoints/model/EventPointManager.h"
#include "qel/gameplay/eventpoints/model/YolantuEvent.h"
#include "server/core/Goods.h"
#include "server/features/eventpoints/DailyCombo.h"

namespace qel {
namespace {

using namespace protocol::eventpoints;
namespace codes = protocol::develop;

// Points that are open for a limited time are kept in a branch of their own, so each read or write
// of a point's fields has to go through its time type.
std::string pathOf(const BaseEventPoint& point, std::string_view field) {
  const bool isLimited = point.getTimeType() == EventPointTimeType::kTimeLimit;
  return (isLimited ? "player.limitEventPoints.timeLimitEventPoints." : "player.eventPoints.") +
         point.getEventPointId() + "." + std::string(field);
}

Answer plantSeed(PlayerData& player, const BaseEventPoint& point) {
  const Value& event = point.getEvent();
  const std::string seed = event["seed"].text();
  // The seed is paid for first; if that fails, the pot stays unplanted.
  if (const int code = spend(player, {{seed, event["amount"].integer()}})) return Answer::refuse(code);
  const std::int64_t now = player.world().get<TimeUtil>().now();
  // Status 0 leaves the point open, so that the player can trigger it again for the harvest;
  // trigger writes 1 when the point is finished.
  player.set(pathOf(point, "status"), 0);
  // Keeps which seed was planted and when, the moment from which its growth can be reckoned.
  player.set(pathOf(point, "eggEvent"), Value::map({{"flowerSeed", seed}, {"lastUpdateTime", now}}));
  return Value::map();
}

/// Whether the player has room for the stamina in a reward. Stamina above the limit would be lost.
bool hasRoomForPower(World& world, std::string_view reward) {
  // Each stamina entry of the reward is checked by itself. A reward without stamina, or with no
  // content, has room.
  return std::ranges::none_of(rewardContent(world, reward).items(), [&](const Value& each) {
    return each["code"].view() == CurrencyIdKind::kPower && Purchases(world).isPowerFull(each["amount"].integer());
  });
}

Answer trigger(PlayerData& player, const TriggerPoint& asked) {
  const auto& points = player.world().get<EventPointManager>();
  const BaseEventPoint* point = points.getEventPointDataById(asked.eventPointId);
  // A finished point is refused here, which is what keeps its reward from being taken twice.
  if (!point || point->isDone()) return Answer::refuse(codes::kBadRequest);
  if (!point->isInShowTimeSomewhere() || !points.canShow(point->getConfig()["ShowCondition"]))
    return Answer::refuse(codes::kLocked);

  const Value& event = point->getEvent();
  // Only story points fill this in. For the other types its reward stays empty and adds nothing.
  EventPointManager::StoryEnd end;
  if (point->getType() == EventPointType::kFlowerpot) {
    // A flowerpot takes two triggers. The first plants the seed and returns at once without a
    // reward; a later one passes only when the plant is ripe and goes on to the reward below.
    if (!point->isPlanted()) return plantSeed(player, *point);
    if (!point->isRipe()) return Answer::refuse(codes::kBadRequest);
  } else if (point->getType() == EventPointType::kStory) {
    // The choices sent by the player are followed through the story, and the reward depends on the
    // end they lead to. Choices that reach no end are refused.
    end = points.endOfStory(*point, asked.params.value_or(Value()));
    if (!end.reached) return Answer::refuse(codes::kBadRequest);
  } else if (point->getType() == EventPointType::kBattle) {
    // Asks only that the event's hero is in the player's active main team.
    const Team& team = player.world().get<TeamBook>().activeTeam(TeamType::kMain);
    if (!team.isInTeam(event["hero"].view())) return Answer::refuse(codes::kBadRequest);
  }

  const std::string own = event["reward"].text(), skill = event["skill"].text();
  Value rewards = Value::list(), skills = Value::list();
  for (const std::string& reward : {own, end.reward}) {
    if (!hasRoomForPower(player.world(), reward)) return Answer::refuse(codes::kFull);
    if (!reward.empty()) append(rewards, give(player, reward));
  }
  if (!skill.empty()) skills.push(skill);
  // Closes the point, so the next trigger stops at the isDone check.
  player.set(pathOf(*point, "status"), 1);
  // Skills are stored only when the event gives one, while the answer carries both lists even if
  // they are empty.
  if (!skills.empty()) player.set(pathOf(*point, "skills"), skills);
  return Value::map({{"rewards", rewards}, {"skills", skills}});
}

AnswerTo<FoundRewards> giveContinueReward(PlayerData& player, const EventPointId& asked) {
  const auto& points = player.world().get<EventPointManager>();
  const BaseEventPoint* point = points.getEventPointDataById(asked.eventPointId);
  // An unknown point, one outside its time and one with nothing more to give all end as an empty
  // name, so a single check refuses them.
  const std::string reward = point && point->isInShowTimeSomewhere() ? point->getContinueReward() : std::string();
  if (reward.empty()) return codes::kBadRequest;
  // Counts how often the point has given this reward; the name of the reward was read before the
  // count changed.
  player.add("player.globalEggs.customEgg.continueDiamondInfos." + point->getEventPointId() + ".times", 1);
  return FoundRewards{give(player, reward)};
}

/// Hatches the companion egg, for a player who has the artifact in which it lies.
AnswerTo<FoundRewards> hatchEgg(PlayerData& player, const TriggerEgg& asked) {
  const YolantuEvent egg(player.world());
  // Other kinds of egg are refused here, and so is a second hatching, since the write below marks
  // the egg as finished.
  if (asked.eggType != EggTypes::kKessaro || egg.isFinished()) return codes::kBadRequest;
  if (!egg.isCanShow()) return codes::kLocked;
  player.set("player.globalEggs.eggStatus." + std::string(EggTypes::kKessaro) + ".finished", 1);
  return FoundRewards{give(player, player.world().config().constant("CompanionEgg_Reward").view())};
}

}  // namespace

namespace features {
void eventpoints(Server& server) {
  server.handle(kTriggerEventPoint, trigger);
  server.handle(kContinueReward, giveContinueReward);
  server.handle(kTriggerEventEgg, hatchEgg);
  // The daily combo adds its own handlers, so its requests are served once this has run.
  serveDailyCombo(server);
}
}  // namespace features
}  // namespace qel
