#include "protocol/stage.h"

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/battle/extensions/StageGuides.h"
#include "qel/gameplay/activity/model/ResourceDoubleActivity.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/effect/ConsumeSystem.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/stage/model/EliteStageMap.h"
#include "qel/gameplay/stage/model/EliteStagePoint.h"
#include "qel/gameplay/stage/model/HeroPresents.h"
#include "qel/gameplay/stage/model/ReadyBoxes.h"
#include "qel/gameplay/stage/model/StageResult.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "server/core/Goods.h"
#include "server/core/OpenFight.h"
#include "server/features/stage/HardStages.h"
#include "server/features/stage/StageMakers.h"
#include "server/features/stage/Stamina.h"
#include "server/features/stage/Victory.h"
#include "server/features/stage/WorldLevel.h"

namespace qel {
namespace {

using namespace protocol::stage;
namespace codes = protocol::develop;

const OpenFight kFight("stage", staminaFor);  // keeps {pointId, guided}

Stages& stages(PlayerData& player) { return player.world().get<Stages>(); }

Amount stamina(std::int64_t amount) { return {std::string(CurrencyIdKind::kPower), amount}; }

const EliteStagePoint* asElite(const BaseStagePoint& point) { return dynamic_cast<const EliteStagePoint*>(&point); }

/// 0 when the player may fight or sweep here now.
int refusal(const BaseStagePoint& point) {
  if (point.getType() == StageType::kHard) return codes::kBadRequest;  // it takes two teams
  const bool open = point.getOwner().getOwner().isUnlock() && point.canShow() && point.isUnlock();
  if (point.isGame() || !open) return codes::kLocked;
  const EliteStagePoint* elite = asElite(point);
  return elite && elite->getChallengeTimes() <= 0 ? codes::kNoTimesLeft : GS_SUCCESS;
}

void countTimes(PlayerData& player, const BaseStagePoint& point) {
  if (asElite(point)) player.add(pathOf(point, "times"), 1);
}

/// What one run gives; an entry with a rate comes only so often. Effects of the player's heroes may add to it.
Value drops(PlayerData& player, const BaseStagePoint& point) {
  const ConsumeSystem effects(player.world());
  Value entries = Value::list();
  for (const Value& entry : point.getShowRewards().items()) {
    if (entry.has("rate") && player.world().random().rand() >= entry["rate"].number()) continue;
    Value drop = entry;
    if (static_cast<RewardType>(entry["type"].integer()) == RewardType::kItem)
      drop.set("amount",
               effects.getStageProduce(point.getId(), entry["code"].view()).apply(entry["amount"].integer(1)));
    entries.push(drop);
  }
  return give(player, entries, resourceRate(player.world(), point.getType()));
}

Answer enter(Request request) {
  PlayerData& player = request.player;
  softenDefeat(player, kFight.leave(player));
  BaseStagePoint* point = stages(player).getPointById(request.params["pointId"].view());
  if (!point) return Answer::refuse(codes::kBadRequest);
  if (const int code = refusal(*point)) return Answer::refuse(code);
  World& world = player.world();
  const std::string type = point->getType();
  const Team team = TeamRules(world).forFight(type == StageType::kElite ? TeamType::kElite : TeamType::kMain);
  const Value playerData = battlePlayerData(world, team, type);
  if (team.empty()) return Answer::refuse(codes::kConditionMissing);
  if (const int code = spend(player, {stamina(point->getCostEnergy())})) return Answer::refuse(code);

  return kFight.begin(player, Value::map({{"playerData", playerData}}),
                      Value::map({{"pointId", point->getId()}, {"guided", request.params["guided"].boolean()}}));
}

Answer giveBadgeReward(Request request) {
  PlayerData& player = request.player;
  const std::string id = request.params["badgeId"].text();
  const Value& badge = player.world().config().getRecordById("StageBadge", id);
  if (badge.isNull()) return Answer::refuse(codes::kBadRequest);
  if (player.at(badgePath("badgeTaken", id)).isNull()) return Answer::refuse(codes::kConditionMissing);
  if (!player.at(badgePath("rewarded", id)).isNull()) return Answer::refuse(codes::kAlreadyDone);
  player.set(badgePath("rewarded", id), 1);
  return Value::map({{"reward", give(player, badge["Reward"].view())}});
}

Answer giveHeroPresent(Request request) {
  PlayerData& player = request.player;
  const HeroPresents presents(player.world());
  const std::string id = request.params["presentId"].text();
  if (presents.getConfig(id).isNull()) return Answer::refuse(codes::kBadRequest);
  if (presents.isReceived(id)) return Answer::refuse(codes::kAlreadyDone);
  if (!presents.isReached(id)) return Answer::refuse(codes::kConditionMissing);
  const std::string reward = presents.getConfig(id)["Reward"].text();
  player.set("player.heroPresents." + id, 1);
  return Value::map({{"rewards", give(player, reward)}});
}

OpenFight::Rules rulesOf(PlayerData& player, const Value& fight) {
  const Value& row = player.world().config().getRecordById("StagePoint", fight["pointId"].view());
  return {stageBattle(player.world(), row, fight["playerData"]),
          fight["guided"].boolean() ? stageGuide(row) : BattleSimulator::Wrap()};
}

Answer win(PlayerData& player, OpenFight::Fought& fought) {
  const BaseStagePoint& point = *stages(player).getPointById(fought.fight["pointId"].view());
  const int stars = earnedStars(point.getConfig()["StarCondition"], fought.fallen);
  if (begunToday(player, fought.fight)) countTimes(player, point);
  const bool first = notePassed(player, point, stars);
  Value& data = fought.data;
  data.set("stars", stars);
  data.set("rewards", drops(player, point));
  data.set("firstRewards", first ? give(player, point.getConfig()["FirstKillReward"].view()) : Value::list());
  const Lesson lesson = learn(player, point);
  data.set("exp", lesson.exp + lesson.onTop);
  tellWin(player, point);
  return data;
}

Answer finish(Request request) {
  PlayerData& player = request.player;
  return kFight.finish(
      request, [&](const Value& fight) { return rulesOf(player, fight); },
      [&](OpenFight::Fought& fought) -> Answer {
        if (fought.won) return win(player, fought);
        softenDefeat(player, fought.fight);
        return fought.data;
      });
}

int fastSweepTimes(World& world) {
  int times = 1;
  for (const Value& step : world.config().constant("Stage_FastSweepTimes").items())
    if (world.get<Player>().getLevel() >= step["level"].number()) times = static_cast<int>(step["many"].integer());
  return times;
}

Answer wipe(Request request) {
  PlayerData& player = request.player;
  const BaseStagePoint* point = stages(player).getPointById(request.params["pointId"].view());
  const int times = timesOf(request.params, "wipeTimes", fastSweepTimes(player.world()));
  if (!point || !times) return Answer::refuse(codes::kBadRequest);
  const std::string target = request.params["targetItem"].text();
  const std::int64_t missing = request.params["targetNum"].integer();

  Value runs = Value::list();
  double gold = 0, found = 0;
  Lesson all;
  for (int run = 0; run < times && (target.empty() || found < missing); ++run) {
    int code = refusal(*point);
    if (!code && !point->canWipeOnce()) code = codes::kConditionMissing;
    if (!code) code = spend(player, {stamina(point->getCostEnergy())});
    if (code && run == 0) return Answer::refuse(code);
    if (code) break;  // what was done so far stands
    countTimes(player, *point);
    const Value rewards = drops(player, *point);
    for (const Value& reward : rewards.items()) {
      if (reward["code"].view() == CurrencyIdKind::kGold) gold += reward["amount"].number();
      if (reward["code"].view() == target) found += reward["amount"].number();
    }
    runs.push(rewards);
    const Lesson lesson = learn(player, *point);
    all.exp += lesson.exp, all.onTop += lesson.onTop;
    tellWin(player, *point);
  }
  Value answer = Value::map({{"rewardItems", runs}, {"rewardPlayerExp", all.exp}, {"rewardGold", gold}});
  if (all.onTop > 0) {
    Value extra = Value::list();
    extra.push(rewardEntry(CurrencyIdKind::kExp, all.onTop));
    answer.set("extraReward", extra);
  }
  return answer;
}

Answer takeStarBox(Request request) {
  PlayerData& player = request.player;
  const BaseStageMap* map = stages(player).getMapById(request.params["mapId"].view());
  if (!map) return Answer::refuse(codes::kBadRequest);
  for (const MapBox& box : map->getMapBoxData()) {
    if (box.stars != request.params["stars"].integer()) continue;
    if (box.boxState == StageBoxState::kHasReceived) return Answer::refuse(codes::kAlreadyDone);
    if (box.boxState == StageBoxState::kCannotReceive) return Answer::refuse(codes::kConditionMissing);
    const std::string reward = box.rewardId;
    Value taken = player.at(mapPath(map->getId()) + ".starRewards");
    taken.push(box.stars);
    player.set(mapPath(map->getId()) + ".starRewards", taken);
    return Value::map({{"rewards", give(player, reward)}});
  }
  return Answer::refuse(codes::kBadRequest);
}

Answer takeRunBox(Request request) {
  PlayerData& player = request.player;
  const BaseStagePoint* point = stages(player).getPointById(request.params["pointId"].view());
  if (!point || point->getRunBoxList().empty()) return Answer::refuse(codes::kBadRequest);
  const RunPointBox& box = *point->getRunBoxList().front();
  if (!point->isPass()) return Answer::refuse(codes::kConditionMissing);
  if (box.getInitialStatus() != StageBoxState::kCanReceive) return Answer::refuse(codes::kAlreadyDone);
  const std::string reward = box.getConfig()["reward"].text();
  player.set(pathOf(*point, "runBoxes.0.initialStatus"), static_cast<int>(StageBoxState::kHasReceived));
  return Value::map({{"rewards", give(player, reward)}});
}

Answer takePointBox(Request request) {
  PlayerData& player = request.player;
  const BaseStagePoint* point = stages(player).getPointById(request.params["pointId"].view());
  const StagePointBox* box = point ? point->getBox() : nullptr;
  if (!box) return Answer::refuse(codes::kBadRequest);
  const auto opening = box->open(player.world().serverMillis() / 1000);
  if (!opening)
    return Answer::refuse(box->getBoxState() == StageBoxState::kHasReceived ? codes::kAlreadyDone
                                                                            : codes::kConditionMissing);
  for (const auto& [field, value] : opening->data.members())
    player.set(pathOf(*point, "boxReward." + std::string(field)), value);
  return Value::map({{"rewards", opening->reward.empty() ? Value::list() : give(player, opening->reward)}});
}

/// Everything that lies ready on a map: for its stars, at its points, and on legs.
Answer takeAllBoxes(Request request) {
  const BaseStageMap* map = stages(request.player).getMapById(request.params["mapId"].view());
  if (!map) return Answer::refuse(codes::kBadRequest);
  Value rewards = Value::list();
  const auto take = [&](Answer (*one)(Request), const Value& which) {
    append(rewards, one({request.player, which}).data["rewards"]);
  };
  const std::vector<MapBox> starBoxes = map->getMapBoxData();  // a copy: taking one makes them anew
  for (const MapBox& box : starBoxes)
    if (box.boxState == StageBoxState::kCanReceive)
      take(takeStarBox, Value::map({{"mapId", map->getId()}, {"stars", box.stars}}));
  for (int i = 1; i <= map->getPointCount(); ++i) {
    const BaseStagePoint& point = *map->getPointByIndex(i);
    const Value which = Value::map({{"pointId", point.getId()}});
    if (hasReadyPointBox(point)) take(takePointBox, which);
    if (hasReadyRunBox(point)) take(takeRunBox, which);
  }
  if (rewards.empty()) return Answer::refuse(codes::kConditionMissing);
  return Value::map({{"rewards", rewards}});
}

Answer takeDiamonds(Request request) {
  PlayerData& player = request.player;
  const auto* map = dynamic_cast<const EliteStageMap*>(stages(player).getMapById(request.params["mapId"].view()));
  if (!map || map->getOwner().getType() != StageType::kElite) return Answer::refuse(codes::kBadRequest);
  if (map->getDiamondState() == StageBoxState::kCannotReceive) return Answer::refuse(codes::kConditionMissing);
  if (map->getDiamondState() == StageBoxState::kHasReceived) return Answer::refuse(codes::kAlreadyDone);
  player.set(mapPath(map->getId()) + ".continueDiamondTime", player.world().serverMillis() / 1000);
  const std::int64_t amount = player.world().config().constant("EliteStage_MapDiamond").integer();
  return Value::map({{"rewards", give(player, Amounts{{std::string(CurrencyIdKind::kDiamond), amount}})}});
}

Answer buyTimes(Request request) {
  PlayerData& player = request.player;
  const BaseStagePoint* point = stages(player).getPointById(request.params["pointId"].view());
  const EliteStagePoint* elite = point ? asElite(*point) : nullptr;
  if (!elite || elite->getChallengeTimes() > 0) return Answer::refuse(codes::kBadRequest);
  const Value& price =
      player.world().config().constant("BuyEliteTimes_Cost").at(static_cast<std::size_t>(elite->getResetTimes()));
  if (price.isNull()) return Answer::refuse(codes::kNoTimesLeft);
  if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), price.integer()}}))
    return Answer::refuse(code);
  player.set(pathOf(*point, "times"), 0);
  player.add(pathOf(*point, "resetTimes"), 1);
  return {};
}

void newDay(PlayerData& player) {
  const Value maps = player.at("player.stages");  // a copy: the loop changes the original
  for (const auto& [map, data] : maps.members())
    for (const auto& [point, fields] : data["points"].members())
      for (const char* daily : {"times", "resetTimes"})
        if (fields[daily].number() > 0) player.set(pointPath(map, point, daily), 0);
}

}  // namespace

namespace features {

void stage(Server& server) {
  server.handle(kGetAllStages, [](Request) { return Answer(); });
  server.handle(kEnterStage, enter);
  server.handle(kFinishStage, finish);
  server.handle(kLeaveStage, [](Request request) {
    softenDefeat(request.player, kFight.leave(request.player));
    return Answer();
  });
  server.handle(kWipeStage, wipe);
  for (const int opcode : {kObtainStarReward, kObtainHardStarReward}) server.handle(opcode, takeStarBox);
  server.handle(kObtainBoxReward, takePointBox);
  server.handle(kRunBox, takeRunBox);
  server.handle(kOneKeyGetReward, takeAllBoxes);
  server.handle(kResetStageTimes, buyTimes);
  server.handle(kGetMapDiamond, takeDiamonds);
  server.handle(kGetBadgeReward, giveBadgeReward);
  server.handle(kGetHeroPresent, giveHeroPresent);
  hardStages(server);
  stageMakers(server);
  server.onNewDay(newDay);
  server.onNewDay([&server](PlayerData& player) { player.set("player.worldLevel", server.get<WorldLevel>().today()); });
  server.onLogin(takeBadges);
  server.onLogin([](PlayerData& player) { kFight.payBack(player); });
}

}  // namespace features
}  // namespace qel
