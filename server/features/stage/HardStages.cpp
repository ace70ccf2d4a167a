#include "server/features/stage/HardStages.h"

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "protocol/stage.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/stage/model/StagePoints.h"
#include "qel/gameplay/stage/model/StageResult.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "server/core/Goods.h"
#include "server/features/rank/StageRecords.h"
#include "server/features/stage/KnownCombos.h"
#include "server/features/stage/OpenBattle.h"

namespace qel {
namespace {

using namespace protocol::stage;
namespace codes = protocol::develop;

// {pointId, teams: both as they came, team: who fights now, second: whether the other one has won, deaths of both,
//  fights: those won so far, playerData, logicSeed, dataSeed, refunded}
constexpr const char* kOpenBattle = "stage.hardBattle";
constexpr const char* kLastAnswer = "stage.lastHardAnswer";  // {battle: its logicSeed, data}

Amounts stamina(std::int64_t amount) { return {{std::string(CurrencyIdKind::kPower), amount}}; }

HardStagePoint* pointOf(Request& request, std::string_view id) {
  return dynamic_cast<HardStagePoint*>(request.player.world().get<Stages>().getPointById(id));
}

std::string pathOf(const HardStagePoint& point, std::string_view field) {
  return pointPath(point.getOwner().getId(), point.getId(), field);
}

/// Sends one of the teams in, as it stood when the player came: nobody fights twice.
Value begin(PlayerData& player, int team, Value open) {
  World& world = player.world();
  Value battle = Value::map({{"team", team}, {"playerData", open["teams"].at(static_cast<std::size_t>(team) - 1)}});
  battle.set("logicSeed", world.random().random(1, 1 << 30));
  battle.set("dataSeed", world.random().random(1, 1 << 30));
  for (const auto& [name, value] : battle.members()) open.set(name, value);
  player.secret(kOpenBattle) = open;
  return battle;
}

Answer enter(Request request) {
  PlayerData& player = request.player;
  giveUpBattle(player, kOpenBattle);
  const HardStagePoint* point = pointOf(request, request.params["pointId"].view());
  const int first = request.params["selectIndex"].integer() == 2 ? 2 : 1;
  if (!point) return Answer::refuse(codes::kBadRequest);
  if (!point->getOwner().getOwner().isUnlock() || !point->isUnlock()) return Answer::refuse(codes::kLocked);
  const Team teams = TeamRules(player.world()).forFight(TeamType::kHard);
  if (teams.getOccupiedMemberCount(1) == 0 || teams.getOccupiedMemberCount(2) == 0)
    return Answer::refuse(codes::kConditionMissing);
  if (const int code = spend(player, stamina(point->getCostEnergy()))) return Answer::refuse(code);
  Value came = Value::list();
  for (const Team::Places& places : teams.getWaves()) {
    Team one;
    one.setWaves({places});
    came.push(battlePlayerData(player.world(), one, GameEnvType::kHard));
  }
  return begin(player, first, Value::map({{"pointId", point->getId()}, {"teams", came}, {"deaths", 0}}));
}

Answer finish(Server& server, Request request) {
  PlayerData& player = request.player;
  const Value open = player.secret(kOpenBattle);
  const Value last = player.secret(kLastAnswer);
  const Value& next = last["data"]["next"];  // it may have been left since
  const bool stands = next.isNull() || next["logicSeed"].integer() == open["logicSeed"].integer();
  if (last.isMap() && stands && last["battle"].integer() == request.params["battle"].integer()) return last["data"];
  const HardStagePoint* point = pointOf(request, open["pointId"].view());
  if (!point || point->getId() != request.params["pointId"].view())
    return Answer::refuse(GS_BATTLE_VERIFY_ERROR1, "no such battle");

  const int team = static_cast<int>(open["team"].integer());
  const BattleSeeds seeds{open["logicSeed"].integer(), open["dataSeed"].integer()};
  const Value& reported = request.params["resultData"];
  const auto battle =
      verifyBattle(stageBattle(player.world(), point->getSide(team), open["playerData"]), seeds, reported);
  if (!battle) return Answer::refuse(GS_BATTLE_VERIFY_ERROR1, "no inputs");
  const int result = battle->result()->result;
  if (result != reported["result"].integer()) return Answer::refuse(GS_BATTLE_VERIFY_ERROR2, "another result");
  // Between the fights nothing is paid again: whoever was paid back may still stay away from the second one.
  if (result != kBattleSideA || open.has("second"))
    if (const int code = payRefundedBattle(player, kOpenBattle)) return Answer::refuse(code);

  learnCombos(player, battle->records());
  Value data = Value::map({{"result", result}});
  const BattleSummary summary = battle->summary(true);
  if (result != kBattleSideA) {
    for (const auto& [id, side] : summary.players)
      if (id != player.roleId()) data.set("hp", side.hpTotal), data.set("hpTotal", side.hpMaxTotal);
    giveUpBattle(player, kOpenBattle);
  } else {
    const auto own = summary.players.find(player.roleId());
    const auto deaths =
        open["deaths"].integer() + (own == summary.players.end() ? 0 : std::int64_t{own->second.unitsDeath});
    auto fights = readFields<std::vector<StageRecords::Fight>>(open["fights"]);
    fights.push_back({team, battle->records().totalFrames(), open["playerData"], reported["opData"], seeds});
    if (!open.has("second")) {
      Value rest = open;
      rest.set("fights", writeFields(fights));
      rest.set("second", true), rest.set("deaths", deaths);
      data.set("next", begin(player, 3 - team, std::move(rest)));
    } else {
      player.secret(kOpenBattle) = {};
      const int stars = earnedStars(point->getConfig()["StarCondition"], static_cast<int>(deaths));
      player.set(pathOf(*point, "isPass"), true);
      if (stars > point->getStarCount()) player.set(pathOf(*point, "stars"), stars);
      server.get<StageRecords>().won(player, point->getId(), fights);
      data.set("stars", stars);
      data.set("exp", point->getCostEnergy());
      give(player, Amounts{{std::string(CurrencyIdKind::kExp), point->getCostEnergy()}});
      player.did({DeedKind::kWinStage, 1, {point->getType(), point->getOwner().getId(), point->getId()}});
    }
  }
  player.secret(kLastAnswer) = Value::map({{"battle", seeds.logic}, {"data", data}});
  return data;
}

/// What is ready for the first victory, for all stars, or of both.
void takeReady(PlayerData& player, const HardStagePoint& point, std::int64_t kind, Value& rewards) {
  const struct {
    int kind;
    kHardPointRewardStatus status;
    const char *reward, *taken;
  } offers[] = {{kFirstReward, point.getFirstRewardStatus(), "FirstKillReward", "firstRewarded"},
                {kStarReward, point.getStarRewardStatus(), "AllStarReward", "allStarRewarded"}};
  for (const auto& offer : offers) {
    if ((kind & offer.kind) == 0 || offer.status != kHardPointRewardStatus::kCanGet) continue;
    player.set(pathOf(point, offer.taken), true);
    const Value given = give(player, point.getConfig()[offer.reward].view());
    for (const Value& reward : given.items()) rewards.push(reward);
  }
}

Answer takeRewards(Request request) {
  const HardStagePoint* point = pointOf(request, request.params["pointId"].view());
  const std::int64_t kind = request.params["kind"].integer();
  if (!point || kind < kFirstReward || kind > kBothRewards) return Answer::refuse(codes::kBadRequest);
  Value rewards = Value::list();
  takeReady(request.player, *point, kind, rewards);
  if (rewards.empty()) return Answer::refuse(codes::kConditionMissing);
  return Value::map({{"rewards", rewards}});
}

Answer takeAllRewards(Request request) {
  const std::string id = request.params["mapId"].text();
  const auto mapNow = [&] { return dynamic_cast<HardStageMap*>(request.player.world().get<Stages>().getMapById(id)); };
  if (!mapNow()) return Answer::refuse(codes::kBadRequest);
  Value rewards = Value::list();
  for (int i = 1; i <= mapNow()->getPointCount(); ++i)
    takeReady(request.player, dynamic_cast<const HardStagePoint&>(*mapNow()->getPointByIndex(i)), kBothRewards,
              rewards);
  if (rewards.empty()) return Answer::refuse(codes::kConditionMissing);
  return Value::map({{"rewards", rewards}});
}

}  // namespace

void hardStages(Server& server) {
  server.handle(kEnterHardStage, enter);
  server.handle(kFinishHardStage, [&server](Request request) { return finish(server, request); });
  server.handle(kLeaveHardStage, [](Request request) {
    giveUpBattle(request.player, kOpenBattle);
    return Answer();
  });
  server.onLogin([](PlayerData& player) { refundBattle(player, kOpenBattle); });
  server.handle(kObtainHardPointReward, takeRewards);
  server.handle(kOneKeyGetHardReward, takeAllRewards);
}

}  // namespace qel
