/*
 * Runs the fights at stage points and hands out everything that is tied to them: drops,
 * experience, boxes, badges, presents and daily diamonds. enter() takes the stamina and opens a
 * fight, finish() has it simulated and goes on to win(), or pays a part back after a defeat.
 * sweepPoint() does without the battle but uses the same refusal(), countTry(), drops() and
 * countVictory(), so both ways follow the same limits. The tries are counted in the player's data
 * for elite points only, and newDay() clears them. Handlers that give a reward check that it is
 * due and mark it as taken before they give it.
 */
#include "protocol/stage.h"

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/battle/extensions/StageGuides.h"
#include "qel/gameplay/activity/model/ResourceDoubleActivity.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/effect/ConsumeSystem.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/stage/model/EliteStageMap.h"
#include "qel/gameplay/stage/model/EliteStagePoint.h"
#include "qel/gameplay/stage/model/HeroPresents.h"
#include "qel/gameplay/stage/model/ReadyBoxes.h"
#include "qel/gameplay/stage/model/StageResult.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "server/core/Goods.h"
#include "server/core/OpenFight.h"
#include "server/features/stage/HardStages.h"
#include "server/features/stage/StageDebug.h"
#include "server/features/stage/Stamina.h"
#include "server/features/stage/Victory.h"
#include "server/features/stage/WorldLevel.h"

namespace qel {
namespace {

using namespace protocol::stage;
namespace codes = protocol::develop;

// For an open fight the server keeps {pointId, guided}.
const OpenFight kFight("stage", staminaFor);

Stages& stages(PlayerData& player) { return player.world().get<Stages>(); }

Amount stamina(std::int64_t amount) { return {std::string(CurrencyIdKind::kPower), amount}; }

// Null for a point of any other kind, which is how the methods below tell elite points apart.
const EliteStagePoint* asElite(const BaseStagePoint& point) { return dynamic_cast<const EliteStagePoint*>(&point); }

// Only elite points have a limit. All others can be tried as long as the stamina lasts.
bool hasTimes(const BaseStagePoint& point) {
  const EliteStagePoint* elite = asElite(point);
  return !elite || elite->getChallengeTimes() > 0;
}

/// The code of the reason why the player can't fight or sweep here now; GS_SUCCESS when nothing is missing.
int refusal(PlayerData& player, const BaseStagePoint& point) {
  // Hard stages take two teams, and have requests of their own.
  if (point.getType() == StageType::kHard) return codes::kBadRequest;
  if (point.isGame() || !point.canShow()) return codes::kLocked;
  // The chapter above the map is looked at before the point itself, so when both are locked the
  // player sees the tip of the chapter.
  for (const Unlock& unlock : {point.getOwner().getOwner().isUnlock(), point.isUnlock()})
    if (!unlock) return player.because(codes::kLocked, unlock.tip);
  return hasTimes(point) ? GS_SUCCESS : codes::kNoTimesLeft;
}

// Does nothing for points without a limit, so callers needn't check the kind first.
void countTry(PlayerData& player, const BaseStagePoint& point) {
  if (asElite(point)) player.add(pathOf(point, "times"), 1);
}

/// Gives the rewards of one victory. An entry with a "rate" is given only with this chance. Effects of heroes may raise
/// the amounts.
Value drops(PlayerData& player, const BaseStagePoint& point) {
  const ConsumeSystem effects(player.world());
  Value entries = Value::list();
  for (const Value& entry : point.getShowRewards().items()) {
    // With a rate of 0.3, a draw of 0.25 gives the entry and a draw of 0.3 doesn't. Entries
    // without a rate draw no random number and are given each time.
    if (entry.has("rate") && player.world().random().rand() >= entry["rate"].number()) continue;
    Value drop = entry;
    // Hero effects apply to items only, and an entry without an amount counts as one. The resource
    // rate comes on top for the whole list when it is given below.
    if (static_cast<RewardType>(entry["type"].integer()) == RewardType::kItem)
      drop.set("amount",
               effects.getStageProduce(point.getId(), entry["code"].view()).apply(entry["amount"].integer(1)));
    entries.push(drop);
  }
  return give(player, entries, resourceRate(player.world(), point.getType()));
}

AnswerTo<protocol::BegunFight> enter(PlayerData& player, const EnteredPoint& asked) {
  // A fight that is still open ends first. What is paid back for it can already be used for the
  // stamina that the new fight costs.
  payBackPart(player, kFight.leave(player));
  BaseStagePoint* point = stages(player).getPointById(asked.pointId);
  if (!point) return codes::kBadRequest;
  if (const int code = refusal(player, *point)) return code;
  World& world = player.world();
  const std::string type = point->getType();
  // Elite points use a team of their own, and all other types that get past refusal() use the main
  // team.
  const Team team = TeamRules(world).forFight(type == StageType::kElite ? TeamType::kElite : TeamType::kMain);
  const Value playerData = battlePlayerData(world, team, type);
  if (team.empty()) return player.because(codes::kConditionMissing, "Stage_NoTeam");
  // The stamina is taken after all checks, so a request that is refused above costs none.
  if (const int code = spend(player, {stamina(point->getCostEnergy())})) return code;

  // The guided flag is kept with the fight because rulesOf() must set up the same battle, with or
  // without the guide, when the report arrives.
  return kFight.begin(player, Value::map({{"playerData", playerData}}),
                      Value::map({{"pointId", point->getId()}, {"guided", asked.guided.value_or(false)}}));
}

AnswerTo<codes::GivenBack> giveBadgeReward(PlayerData& player, const OneBadge& asked) {
  const std::string& id = asked.badgeId;
  const auto badge = player.world().config().row<"StageBadge">(id);
  if (badge.isNull()) return codes::kBadRequest;
  // Two separate marks are used: "badgeTaken" says that the player has the badge, and "rewarded"
  // that its reward was given. The reward needs the first and must not have the second.
  if (player.at(badgePath("badgeTaken", id)).isNull()) return codes::kConditionMissing;
  if (!player.at(badgePath("rewarded", id)).isNull()) return codes::kAlreadyDone;
  player.set(badgePath("rewarded", id), 1);
  return codes::GivenBack{give(player, badge["Reward"].view())};
}

AnswerTo<Given> giveHeroPresent(PlayerData& player, const OnePresent& asked) {
  const HeroPresents presents(player.world());
  const std::string& id = asked.presentId;
  if (presents.getConfig(id).isNull()) return codes::kBadRequest;
  // Looks for the mark first, so a present that was already given is answered with kAlreadyDone
  // whatever its condition says now.
  if (presents.isReceived(id)) return codes::kAlreadyDone;
  if (!presents.isReached(id)) return codes::kConditionMissing;
  const std::string reward = presents.getConfig(id)["Reward"].text();
  player.set("player.heroPresents." + id, 1);
  return Given{give(player, reward)};
}

// Uses the point, the team and the guided flag stored by enter(), not those of the report. Without
// the guide, an empty wrap leaves the battle as it is.
OpenFight::Rules rulesOf(PlayerData& player, const Value& fight) {
  const auto row = player.world().config().row<"StagePoint">(fight["pointId"].view());
  return {stageBattle(player.world(), row, fight["playerData"]),
          fight["guided"].boolean() ? stageGuide(row) : BattleSimulator::Wrap()};
}

AnswerTo<FinishedStage> win(PlayerData& player, const OpenFight::Fought& fought) {
  // The pointer needs no check, because enter() stored the id of a point that it had found.
  const BaseStagePoint& point = *stages(player).getPointById(fought.fight["pointId"].view());
  // A fight from an earlier day uses no try of today, but its victory still counts and is
  // rewarded.
  if (begunToday(player, fought.fight)) {
    // A sweep may have used up the tries meanwhile.
    if (!hasTimes(point)) return codes::kNoTimesLeft;
    countTry(player, point);
  }
  FinishedStage end{fought.end};
  end.stars = earnedStars(point.getConfig()["StarCondition"], fought.fallen);
  // Stores the victory and tells whether it was the first one here. The reward for the first kill
  // depends on this answer and comes in addition to the normal drops.
  const bool first = notePassed(player, point, end.stars);
  end.rewards = drops(player, point);
  if (first) end.firstRewards = give(player, point.getConfig()["FirstKillReward"].view());
  const VictoryExp gained = giveVictoryExp(player, point);
  // The player sees one sum here, while sweepPoint() reports the extra experience as a separate
  // reward.
  end.exp = gained.exp + gained.onTop;
  countVictory(player, point);
  return end;
}

AnswerTo<FinishedStage> finish(PlayerData& player, const protocol::FightReport& report) {
  return kFight.finish(
      player, report, [&](const Value& fight) { return rulesOf(player, fight); },
      [&](const OpenFight::Fought& fought) -> AnswerTo<FinishedStage> {
        // Only a defeat pays a part of the stamina back. Its answer carries no stars, drops or
        // experience.
        if (fought.won) return win(player, fought);
        payBackPart(player, fought.fight);
        return FinishedStage{fought.end};
      });
}

AnswerTo<Swept> sweepPoint(PlayerData& player, const Sweep& asked) {
  const BaseStagePoint* point = stages(player).getPointById(asked.pointId);
  const std::int64_t times = asked.wipeTimes.value_or(1);
  // One request can't ask for more runs than the player's present sweep limit. Without a number it
  // means one run.
  if (!point || times > stages(player).sweeps().many) return codes::kBadRequest;
  const std::string target = asked.targetItem.value_or("");
  const auto missing = static_cast<double>(asked.targetNum.value_or(0));

  Value runs = Value::list();
  double gold = 0, found = 0;
  VictoryExp all;
  // With a target the sweep stops as soon as enough was found. If 5 pieces are missing and each
  // run drops 2, it ends after the third run with 6, even if more runs were asked for.
  for (int run = 0; run < times && (target.empty() || found < missing); ++run) {
    // Everything is checked again for each run, because every run uses up a try and stamina. With
    // 2 tries left at an elite point, a request for 5 runs does 2 and stops at the third.
    int code = refusal(player, *point);
    if (!code && !point->canWipeOnce()) code = codes::kConditionMissing;
    if (!code) code = spend(player, {stamina(point->getCostEnergy())});
    // A reason is answered only if not even the first run was possible. Later it just ends the
    // loop, as the rewards so far were already given.
    if (code && run == 0) return code;
    // The runs that were done so far count.
    if (code) break;
    countTry(player, *point);
    const Value rewards = drops(player, *point);
    for (const Value& reward : rewards.items()) {
      // Two separate tests, because gold may itself be the target and must then count in both
      // sums.
      if (reward["code"].view() == CurrencyIdKind::kGold) gold += reward["amount"].number();
      if (reward["code"].view() == target) found += reward["amount"].number();
    }
    runs.push(rewards);
    const VictoryExp gained = giveVictoryExp(player, *point);
    all.exp += gained.exp;
    all.onTop += gained.onTop;
    countVictory(player, *point);
  }
  Swept swept{runs, static_cast<double>(all.exp), gold, {}, {}};
  // The experience on top was already given by giveVictoryExp(). This entry only shows it to the
  // player.
  if (all.onTop > 0) swept.extraReward = Value::list({rewardEntry(CurrencyIdKind::kExp, all.onTop)});
  return swept;
}

AnswerTo<Given> takeStarBox(PlayerData& player, const MapStars& asked) {
  const BaseStageMap* map = stages(player).getMapById(asked.mapId);
  if (!map) return codes::kBadRequest;
  for (const MapBox& box : map->getMapBoxData()) {
    // A box is known by the number of stars it needs. If no box of the map has this number, the
    // loop runs out and the request is refused.
    if (box.stars != asked.stars) continue;
    if (box.boxState == StageBoxState::kHasReceived) return codes::kAlreadyDone;
    if (box.boxState == StageBoxState::kCannotReceive) return codes::kConditionMissing;
    // The text is copied before the mark is written, because the write makes the list of boxes
    // anew and `box` would then refer to an old entry.
    const std::string reward = box.rewardId;
    // Reads the list of taken boxes, adds one number and writes the whole list back: after [5],
    // taking the box for 10 stars stores [5, 10].
    Value taken = player.at(mapPath(map->getId()) + ".starRewards");
    taken.push(box.stars);
    player.set(mapPath(map->getId()) + ".starRewards", taken);
    return Given{give(player, reward)};
  }
  return codes::kBadRequest;
}

AnswerTo<Given> takeRunBox(PlayerData& player, const OnePoint& asked) {
  const BaseStagePoint* point = stages(player).getPointById(asked.pointId);
  if (!point || point->getRunBoxList().empty()) return codes::kBadRequest;
  // Only the first box of a point is used, which matches the fixed index 0 in the path written
  // below.
  const RunPointBox& box = *point->getRunBoxList().front();
  if (!point->isPass()) return codes::kConditionMissing;
  if (box.getInitialStatus() != StageBoxState::kCanReceive) return codes::kAlreadyDone;
  const std::string reward = box.getConfig()["reward"].text();
  player.set(pathOf(*point, "runBoxes.0.initialStatus"), static_cast<int>(StageBoxState::kHasReceived));
  return Given{give(player, reward)};
}

AnswerTo<Given> takePointBox(PlayerData& player, const OnePoint& asked) {
  const BaseStagePoint* point = stages(player).getPointById(asked.pointId);
  const StagePointBox* box = point ? point->getBox() : nullptr;
  if (!box) return codes::kBadRequest;
  // The box gets the time in seconds. open() only hands back the fields to store and the reward,
  // and writing them is left to the loop below.
  const auto opening = box->open(player.world().serverMillis() / 1000);
  // No opening can mean two things, so the state of the box decides which reason the player gets.
  if (!opening)
    return box->getBoxState() == StageBoxState::kHasReceived ? codes::kAlreadyDone : codes::kConditionMissing;
  for (const auto& [field, value] : opening->data.members())
    player.set(pathOf(*point, "boxReward." + std::string(field)), value);
  return Given{opening->reward.empty() ? Value::list() : give(player, opening->reward)};
}

/// Gives all rewards of a map that are ready: of star boxes, of boxes beside points, of wandering boxes and of hard
/// points.
AnswerTo<Given> takeAllBoxes(PlayerData& player, const OneMap& asked) {
  const BaseStageMap* map = stages(player).getMapById(asked.mapId);
  if (!map) return codes::kBadRequest;
  Value rewards = Value::list();
  // A copy, because each box that is taken makes the list anew.
  const std::vector<MapBox> starBoxes = map->getMapBoxData();
  for (const MapBox& box : starBoxes)
    if (box.boxState == StageBoxState::kCanReceive)
      append(rewards, takeStarBox(player, {map->getId(), box.stars}).data["rewards"]);
  // Points are numbered from 1, so the count itself is still a valid index.
  for (int i = 1; i <= map->getPointCount(); ++i) {
    const BaseStagePoint& point = *map->getPointByIndex(i);
    const OnePoint which{{}, point.getId()};
    // Asks whether the box is ready before taking it. That way the call succeeds and its answer
    // holds rewards to append.
    if (hasReadyPointBox(point)) append(rewards, takePointBox(player, which).data["rewards"]);
    if (hasReadyRunBox(point)) append(rewards, takeRunBox(player, which).data["rewards"]);
    takeHardRewards(player, point, rewards);
  }
  // An empty list means that nothing on this map was ready.
  if (rewards.empty()) return codes::kConditionMissing;
  return Given{rewards};
}

/// Gives today's diamonds of all elite maps at once, so that the player needn't go from map to map.
AnswerTo<Given> takeDiamonds(PlayerData& player, const OneMap& asked) {
  const auto* map = dynamic_cast<const EliteStageMap*>(stages(player).getMapById(asked.mapId));
  if (!map || map->getOwner().getType() != StageType::kElite) return codes::kBadRequest;
  // The map that was asked for decides whether the request is accepted, even though the diamonds
  // of its sister maps are given as well.
  if (map->getDiamondState() == StageBoxState::kCannotReceive) return codes::kConditionMissing;
  if (map->getDiamondState() == StageBoxState::kHasReceived) return codes::kAlreadyDone;
  // The list is made before the loop marks the maps, since it also decides the amount. With 20
  // diamonds for a map and 3 maps in the list, the player gets 60 in one go.
  const std::vector<const EliteStageMap*> maps = mapsWithDiamonds(map->getOwner());
  for (const EliteStageMap* each : maps)
    player.set(mapPath(each->getId()) + ".continueDiamondTime", player.world().serverMillis() / 1000);
  const std::int64_t amount = player.world().config().constant("EliteStage_MapDiamond").integer();
  return Given{
      give(player, Amounts{{std::string(CurrencyIdKind::kDiamond), amount * static_cast<std::int64_t>(maps.size())}})};
}

int buyTimes(PlayerData& player, const OnePoint& asked) {
  const BaseStagePoint* point = stages(player).getPointById(asked.pointId);
  const EliteStagePoint* elite = point ? asElite(*point) : nullptr;
  // Tries can be bought only after all are used up, so no remaining try is lost when the count is
  // cleared.
  if (!elite || elite->getChallengeTimes() > 0) return codes::kBadRequest;
  const Value& price = elite->getResetPrice();
  if (price.isNull()) return codes::kNoTimesLeft;
  if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), price.integer()}})) return code;
  // "times" counts used tries, so 0 means that all are there again. "resetTimes" grows with each
  // purchase and is cleared only by newDay().
  player.set(pathOf(*point, "times"), 0);
  player.add(pathOf(*point, "resetTimes"), 1);
  return 0;
}

void newDay(PlayerData& player) {
  // If a sweep has used up the tries of a point where a fight is still open, this fight ends now. Otherwise it would
  // use up a try of the new day.
  const BaseStagePoint* fought = stages(player).getPointById(kFight.opened(player)["pointId"].view());
  // Must come before the loop below, which clears the counts that hasTimes() looks at. The payment
  // back also comes before leave(), while the fight is still known.
  if (fought && !hasTimes(*fought)) {
    kFight.payBack(player);
    kFight.leave(player);
  }
  // A copy, because the loop changes the original.
  const Value maps = player.at("player.stages");
  for (const auto& [map, data] : maps.members()) {
    // Writes only where something was counted, so maps and points that weren't used that day cause
    // no changes.
    if (data["continueDiamondTime"].integer() > 0) player.set(mapPath(map) + ".continueDiamondTime", 0);
    for (const auto& [point, fields] : data["points"].members())
      for (const char* daily : {"times", "resetTimes"})
        if (fields[daily].number() > 0) player.set(pointPath(map, point, daily), 0);
  }
}

}  // namespace

namespace features {

void stage(Server& server) {
  server.handle(kGetAllStages, [](PlayerData&) { return 0; });
  server.handle(kEnterStage, enter);
  server.handle(kFinishStage, finish);
  // Giving up returns the same part of the stamina as a defeat.
  server.handle(kLeaveStage, [](PlayerData& player) {
    payBackPart(player, kFight.leave(player));
    return 0;
  });
  server.handle(kWipeStage, sweepPoint);
  // Normal and hard maps share one handler, because the map id in the request already tells them
  // apart.
  for (const auto& ask : {kObtainStarReward, kObtainHardStarReward}) server.handle(ask, takeStarBox);
  server.handle(kObtainBoxReward, takePointBox);
  server.handle(kRunBox, takeRunBox);
  for (const auto& ask : {kOneKeyGetReward, kOneKeyGetHardReward}) server.handle(ask, takeAllBoxes);
  server.handle(kResetStageTimes, buyTimes);
  server.handle(kGetMapDiamond, takeDiamonds);
  server.handle(kGetBadgeReward, giveBadgeReward);
  server.handle(kGetHeroPresent, giveHeroPresent);
  hardStages(server);
  addStageDebugOperations(server);
  server.onNewDay(newDay);
  // The level comes from the server and not from the player's progress. It is copied into the
  // player's data with each new day.
  server.onNewDay([&server](PlayerData& player) { player.set("player.worldLevel", server.get<WorldLevel>().today()); });
  server.onLogin(giveBadges);
  server.onLogin([](PlayerData& player) { kFight.payBack(player); });
}

}  // namespace features
}  // namespace qel
