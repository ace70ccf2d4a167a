/*
 * Runs an attempt at a hard point as two fights in a row that hand one kept value along. enterHard
 * checks the point and both teams, takes the stamina, and lets begin open the fight of the chosen
 * team. finish judges each report by the rules of the side that fought; win then either begins the
 * other team's fight or, after the second victory, stores stars and records and gives experience.
 * The point's own rewards are claimed apart from this, through takeReady.
 */
#include "server/features/stage/HardStages.h"

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "protocol/stage.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/stage/model/HardStagePoint.h"
#include "qel/gameplay/stage/model/StageResult.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "server/core/Goods.h"
#include "server/core/OpenFight.h"
#include "server/features/rank/StageRecords.h"
#include "server/features/stage/Stamina.h"
#include "server/features/stage/Victory.h"

namespace qel {
namespace {

using namespace protocol::stage;
namespace codes = protocol::develop;

// For an open fight the server keeps {pointId, teams: both teams as they were at the beginning, team: the number of the
// team that fights now, second: whether the other team has already won, deaths: defeated heroes of both teams, fights:
// the fights won so far}.
const OpenFight kHardFight("hardStage", staminaFor);

// Null both for an unknown id and for a point of another campaign, because the cast fails there.
HardStagePoint* pointOf(PlayerData& player, std::string_view id) {
  return dynamic_cast<HardStagePoint*>(player.world().get<Stages>().getPointById(id));
}

/// Begins the fight of one team, 1 or 2. Both teams stay as they were when the player entered the point, so that no
/// hero fights twice.
protocol::BegunFight begin(PlayerData& player, int team, const Value& kept) {
  // Teams count from 1 and the list from 0, so team 2 reads entry 1.
  const Value& playerData = kept["teams"].at(static_cast<std::size_t>(team) - 1);
  return kHardFight.begin(player, Value::map({{"team", team}, {"playerData", playerData}}), kept);
}

AnswerTo<protocol::BegunFight> enterHard(PlayerData& player, const EnteredHardPoint& asked) {
  // An attempt that is still open ends here, even if the new one is refused below. Its returned
  // stamina comes before the new cost is taken.
  payBackPart(player, kHardFight.leave(player));
  const HardStagePoint* point = pointOf(player, asked.pointId);
  if (!point) return codes::kBadRequest;
  // The outer unlock is tested before the point's own, so if both are closed the player is told
  // the outer tip.
  for (const Unlock& unlock : {point->getOwner().getOwner().isUnlock(), point->isUnlock()})
    if (!unlock) return player.because(codes::kLocked, unlock.tip);
  const Team teams = TeamRules(player.world()).forFight(TeamType::kHard);
  // Both teams must have members now, because win begins the other fight from the kept data
  // without checking again.
  if (teams.getOccupiedMemberCount(1) == 0 || teams.getOccupiedMemberCount(2) == 0)
    return player.because(codes::kConditionMissing, "Stage_NoTeam");
  const Value id = Value::map({{"pointId", point->getId()}});
  // Comes after the other checks, so that a refused request costs nothing. Any code but 0 ends the
  // request before a fight begins.
  if (const int code = spend(player, staminaFor(player, id))) return code;
  Value teamData = Value::list();
  // Each wave becomes a team of its own, in order, which gives `teams` one entry for each side.
  for (const Team::Places& places : teams.getWaves()) {
    Team one;
    one.setWaves({places});
    teamData.push(battlePlayerData(player.world(), one, GameEnvType::kHard));
  }
  // Without a choice team 1 fights first. If the player picks 2, win goes on with team 1.
  return begin(player, static_cast<int>(asked.selectIndex.value_or(1)),
               Value::map({{"pointId", point->getId()}, {"teams", teamData}, {"deaths", 0}}));
}

FinishedStage win(Server& server, PlayerData& player, const OpenFight::Fought& fought) {
  const Value& fight = fought.fight;
  const int team = fight["team"].asInt();
  // Deaths add up over both fights: one fallen hero in the first and two in the second count as 3
  // for the stars.
  const auto deaths = fight["deaths"].asInt() + fought.fallen;
  FinishedStage end{fought.end};
  auto fights = readFields<std::vector<StageRecords::Fight>>(fight["fights"]);
  fights.push_back({team,
                    fought.battle.records().totalFrames(),
                    fight["playerData"],
                    writeFields(fought.battle.inputHistory()),
                    {fight["logicSeed"].integer(), fight["dataSeed"].integer()}});
  // enterHard doesn't set this field, so it is absent until the first victory. Stars, records and
  // experience wait for the second.
  if (!fight.has("second")) {
    // A copy of the whole fight, so that the point and both teams carry over to the next one.
    Value rest = fight;
    rest.set("fights", writeFields(fights));
    rest.set("second", true);
    rest.set("deaths", deaths);
    // Turns 1 into 2 and 2 into 1, whichever team fought first.
    end.next = begin(player, 3 - team, rest);
    return end;
  }
  const HardStagePoint& point = *pointOf(player, fight["pointId"].view());
  end.stars = earnedStars(point.getConfig()["StarCondition"], deaths);
  notePassed(player, point, end.stars);
  server.get<StageRecords>().noteVictory(player, point.getId(), fights);
  const VictoryExp gained = giveVictoryExp(player, point);
  end.exp = gained.exp + gained.onTop;
  countVictory(player, point);
  return end;
}

AnswerTo<FinishedStage> finish(Server& server, PlayerData& player, const protocol::FightReport& report) {
  const auto rules = [&](const Value& fight) {
    const Value row = pointOf(player, fight["pointId"].view())->getSide(fight["team"].asInt());
    return OpenFight::Rules{stageBattle(player.world(), row, fight["playerData"])};
  };
  return kHardFight.finish(player, report, rules, [&](const OpenFight::Fought& fought) -> AnswerTo<FinishedStage> {
    if (fought.won) return win(server, player, fought);
    // A defeat of either team ends the attempt, so a victory of the first team doesn't count
    // without the second.
    payBackPart(player, fought.fight);
    return FinishedStage{fought.end};
  });
}

/// Gives the rewards of this kind, a HardReward, that are ready.
void takeReady(PlayerData& player, const HardStagePoint& point, std::int64_t kind, Value& rewards) {
  const struct {
    int kind;
    kHardPointRewardStatus status;
    const char *reward, *taken;
  } offers[] = {{kFirstReward, point.getFirstRewardStatus(), "FirstKillReward", "firstRewarded"},
                {kStarReward, point.getStarRewardStatus(), "AllStarReward", "allStarRewarded"}};
  for (const auto& offer : offers) {
    // `kind` is a set of bits, so one call can take both rewards. A reward that isn't ready or was
    // already taken is passed over without an error.
    if ((kind & offer.kind) == 0 || offer.status != kHardPointRewardStatus::kCanGet) continue;
    player.set(pathOf(point, offer.taken), true);
    append(rewards, give(player, point.getConfig()[offer.reward].view()));
  }
}

AnswerTo<Given> takeRewards(PlayerData& player, const HardPointReward& asked) {
  const HardStagePoint* point = pointOf(player, asked.pointId);
  if (!point) return codes::kBadRequest;
  Value rewards = Value::list();
  takeReady(player, *point, asked.kind, rewards);
  // Also the answer when `kind` names neither reward.
  if (rewards.empty()) return codes::kConditionMissing;
  return Given{rewards};
}

}  // namespace

void takeHardRewards(PlayerData& player, const BaseStagePoint& point, Value& rewards) {
  if (const auto* hard = dynamic_cast<const HardStagePoint*>(&point)) takeReady(player, *hard, kBothRewards, rewards);
}

void hardStages(Server& server) {
  server.handle(kEnterHardStage, enterHard);
  server.handle(kFinishHardStage, [&server](PlayerData& player, const protocol::FightReport& report) {
    return finish(server, player, report);
  });
  server.handle(kLeaveHardStage, [](PlayerData& player) {
    payBackPart(player, kHardFight.leave(player));
    return 0;
  });
  server.onLogin([](PlayerData& player) { kHardFight.payBack(player); });
  server.handle(kObtainHardPointReward, takeRewards);
}

}  // namespace qel
