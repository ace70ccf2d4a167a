/*
 * Handles fights whose rewards grow with the share of the enemies' health that the player took.
 * enter() stores the inputs of a battle with the open fight, and finish() has the battle simulated
 * from them, counts the try and hands the result to keepBest() and giveRewards(). sweep() and
 * quickChallenge() need no battle and go to giveRewards() with the stored progress or with 1. All
 * three ways draw on the same count of used tries, which goes back to 0 at the reset of the stage.
 * The best fights of a point are kept with the server and not with a player, so that others can
 * list and watch them.
 */
#include "protocol/spstage.h"

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/extensions/ResourceBattle.h"
#include "qel/gameplay/activity/model/ResourceDoubleActivity.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/spstage/model/SpStages.h"
#include "server/core/Goods.h"
#include "server/core/OpenFight.h"
#include "server/core/Timing.h"
#include "server/features/eventpoints/DailyCombo.h"

namespace qel {
namespace {

using namespace protocol::spstage;
namespace codes = protocol::develop;

constexpr std::size_t kBestKept = 3;
// All lists of best fights share the prefix "spstage.best.", by which spstage() recognises them.
// Changing it would also leave the lists stored so far unread.
std::string bestKey(std::string_view pointId) { return "spstage.best." + std::string(pointId); }

// For an open fight the server keeps {pointId, buff}.
const OpenFight kFight("spstage");

SpStages stages(PlayerData& player) { return SpStages(player.world()); }

/// The code of the reason why the player can't fight at the point now; GS_SUCCESS when nothing is missing.
int refusal(PlayerData& player, const std::string& pointId) {
  const SpStages stages(player.world());
  const std::string stage = stages.getStageOf(pointId);
  // An id that belongs to no stage ends here, so the checks below can count on a stage that
  // exists.
  if (stage.empty()) return codes::kBadRequest;
  if (!stages.isStageOpen(stage)) return codes::kLocked;
  if (const std::string why = stages.whyClosed(pointId); !why.empty()) return player.because(codes::kLocked, why);
  return stages.hasChallengeTimes(stage) ? GS_SUCCESS : codes::kNoTimesLeft;
}

// The try is counted for the stage and not for the point, so all points of a stage share the same
// tries.
void useTry(PlayerData& player, const std::string& pointId) {
  player.add(stagePath(stages(player).getStageOf(pointId), "used"), 1);
}

/// Gives the rewards for a fight. `progress` is the share of the enemies' health that the player took, from 0 to 1.
SpFightResult giveRewards(PlayerData& player, const std::string& pointId, double progress) {
  const SpStages stages(player.world());
  const std::string stage = stages.getStageOf(pointId);
  const auto point = stages.getPointConfig(pointId);
  // The damage so far must be read before the total is raised below, because the answer reports
  // both the old total and what this fight added. A progress of 0.5 adds 50.
  const int before = stages.getStageDamage(stage), percent = static_cast<int>(floorFixed(progress * 100));
  // True only for the first full win at a point that has a successor. It has to be worked out
  // before the stored progress is raised, or the stored value would already be 1.
  const bool first = progress >= 1 && stages.getProgress(pointId) < 1 && !point["NextPoint"].empty();
  player.add(stagePath(stage, "total"), percent);
  // Only a better result is stored, so a weak fight can't lower what sweep() pays later.
  if (progress > stages.getProgress(pointId)) player.set(stagePath(stage, "points." + pointId + ".progress"), progress);
  // Reading the first successor is fine here, because `first` already implies that the list isn't
  // empty.
  const bool opens = first && !stages.isPointClose(point["NextPoint"].at(0).view());
  const double rate = resourceRate(player.world(), stages.environmentOf(stage));
  // Below one percent there are no rewards at all. Otherwise the amounts are scaled: half of the
  // health at a rate of 2 gives the full listed amounts.
  const Value rewards = percent > 0 ? give(player, point["Reward"].view(), progress * rate) : Value::list();
  player.did({DeedKind::kSpStage, 1, {stage}});
  return {progress, before, percent, opens, rewards};
}

AnswerTo<protocol::BegunFight> enter(PlayerData& player, const OneSpPoint& asked) {
  const std::string& id = asked.pointId;
  // Entering checks that a try is left but doesn't use it. finish() counts it when the fight is
  // reported.
  if (const int code = refusal(player, id)) return code;
  World& world = player.world();
  const std::string stage = stages(player).getStageOf(id);
  const Team team = TeamRules(world).forFight(stages(player).teamTypeOf(stage));
  if (team.empty()) return player.because(codes::kConditionMissing, "Stage_NoTeam");
  const Value playerData = battlePlayerData(world, team, stages(player).environmentOf(stage));
  // The team data and the buff are fixed at the start and read again in finish(). Changes to the
  // team or to the stage's buff during the fight therefore don't alter the simulation.
  return kFight.begin(player, Value::map({{"playerData", playerData}, {"comboArt", beginDailyCombo(player)}}),
                      Value::map({{"pointId", id}, {"buff", stages(player).getStageBuff(stage)}}));
}

// Takes the team data and the buff from a stored fight, never from the player's present state.
// finish() and watchReport() both depend on this to rebuild the battle as it was begun.
BattleSetup setupOf(PlayerData& player, std::string_view pointId, const Value& playerData, double buff) {
  return resourceBattle(player.world(), SpStages(player.world()).getPointConfig(pointId), playerData, buff);
}

/// Keeps a fight if it is one of the best at its point, with everything that it takes to simulate it again for players
/// who watch it.
void keepBest(Server& server, PlayerData& player, const OpenFight::Fought& done, double progress) {
  const Value& fought = done.fight;
  const std::string point = fought["pointId"].text(), stage = stages(player).getStageOf(point);
  // A fight that took no health is not worth a place, even while the list is still short.
  if (progress <= 0) return;
  // Keeps the inputs as the server has simulated them, because the client's report may contain anything else.
  const Value report = Value::map({{"opData", writeFields(done.battle.inputHistory())}});
  Value own = Value::map({{"role", player.roleId()}, {"progress", progress}, {"resultData", report}});
  own.set("combat", CombatSystem(player.world())
                        .getSimpleTeamCombat(stages(player).teamTypeOf(stage), stages(player).environmentOf(stage)));
  // Together with the inputs in "resultData", these fields are what watchReport() needs to run the
  // battle again.
  for (const char* field : {"playerData", "buff", "logicSeed", "dataSeed"}) own.set(field, fought[field]);
  // More progress wins, and at equal progress the weaker team wins. A fight with 0.9 beats one
  // with 0.8, and of two fights with 0.9 the one with combat 4000 comes before the one with 5000.
  const auto isBetter = [](const Value& a, const Value& b) {
    return std::pair(-a["progress"].number(), a["combat"].number()) <
           std::pair(-b["progress"].number(), b["combat"].number());
  };
  const Value& known = std::as_const(server).secret(bestKey(point));
  std::vector<Value> best;
  // Collects the fights of the others and leaves out the player's older one, so each player holds
  // at most one place. If the new fight is equal to the older one or worse, the list stays as it
  // is.
  for (const Value& fight : known.items()) {
    if (fight["role"].view() != player.roleId())
      best.push_back(fight);
    else if (!isBetter(own, fight))
      return;
  }
  // The stored list is already in order, because it is only written here. A fight that ties with
  // another goes behind it, so the earlier one keeps its rank.
  best.insert(std::upper_bound(best.begin(), best.end(), own, isBetter), own);
  // With three fights of others kept and the new one in fourth place, the list would be stored
  // unchanged, so the write is skipped.
  if (best.size() > kBestKept && best.back()["role"].view() == player.roleId()) return;
  Value kept = Value::list();
  for (std::size_t i = 0; i < std::min(best.size(), kBestKept); ++i) kept.push(best[i]);
  server.secret(bestKey(point)) = kept;
}

AnswerTo<BestReports> bestReports(Server& server, PlayerData& player, const OneSpPoint& asked) {
  if (stages(player).getStageOf(asked.pointId).empty()) return codes::kBadRequest;
  BestReports best;
  // Name, pictures and level are read now and show the player's present state, while combat and
  // progress are those of the kept fight.
  for (const Value& fight : std::as_const(server).secret(bestKey(asked.pointId)).items()) {
    const std::string role = fight["role"].text();
    best.bestReports.push_back({.rid = role,
                                .nickname = server.read(role, "player.nickname").text(),
                                .headImg = server.read(role, "player.headImg").text(),
                                .headFrame = server.read(role, "player.headFrame").text(),
                                .level = server.read(role, "player.level").asInt(),
                                .combat = fight["combat"].number(),
                                .progress = fight["progress"].number()});
  }
  return best;
}

AnswerTo<Value> watchReport(Server& server, PlayerData& player, const WatchedSpFight& asked) {
  const std::string& id = asked.pointId;
  if (stages(player).getStageOf(id).empty()) return codes::kBadRequest;
  for (const Value& fight : std::as_const(server).secret(bestKey(id)).items()) {
    if (fight["role"].view() != asked.rid) continue;
    // Runs the kept fight again with its own seeds and inputs, so the watcher's own team plays no
    // part.
    const auto battle = verifyBattle(setupOf(player, id, fight["playerData"], fight["buff"].number()),
                                     {fight["logicSeed"].integer(), fight["dataSeed"].integer()}, fight["resultData"]);
    // If the rules have changed since the fight, less may come of it now. Then there is nothing to show.
    const bool isSame = battle && lostHealthShare(battle->summary(true), asked.rid) >= fight["progress"].number();
    return Value::map({{"records", isSame ? battle->records().dumpRecords() : Value()}});
  }
  // The player has no fight in the list, perhaps because better ones have pushed it out since the
  // list was shown.
  return codes::kBadRequest;
}

AnswerTo<SpFightResult> finish(Server& server, PlayerData& player, const protocol::FightReport& report) {
  // The rules come from the fight that the server has stored, so the report can't choose the
  // point, the team or the buff.
  const auto rules = [&](const Value& fight) {
    return OpenFight::Rules{setupOf(player, fight["pointId"].view(), fight["playerData"], fight["buff"].number())};
  };
  return kFight.finish(player, report, rules, [&](const OpenFight::Fought& fought) -> AnswerTo<SpFightResult> {
    const std::string id = fought.fight["pointId"].text();
    // A fight that was begun on an earlier day still gives its rewards but uses no try of today.
    if (begunToday(player, fought.fight)) {
      // A sweep may have used up the last try meanwhile.
      if (!stages(player).hasChallengeTimes(stages(player).getStageOf(id))) return codes::kNoTimesLeft;
      useTry(player, id);
    }
    endDailyCombo(player, fought.battle.records());
    const double progress = lostHealthShare(fought.battle.summary(true), player.roleId());
    keepBest(server, player, fought, progress);
    return giveRewards(player, id, progress);
  });
}

AnswerTo<SpFightResult> sweep(PlayerData& player, const OneSpPoint& asked) {
  if (const int code = refusal(player, asked.pointId)) return code;
  if (!stages(player).canSweep(asked.pointId)) return codes::kConditionMissing;
  useTry(player, asked.pointId);
  // Pays for the best progress so far. As this is never more than the stored value, a sweep can't
  // raise the progress or count as a first win.
  return giveRewards(player, asked.pointId, stages(player).getProgress(asked.pointId));
}

AnswerTo<SpFightResult> quickChallenge(PlayerData& player, const OneSpPoint& asked) {
  if (const int code = refusal(player, asked.pointId)) return code;
  if (!stages(player).isCanQuickChallenge(asked.pointId)) return codes::kConditionMissing;
  useTry(player, asked.pointId);
  // Counts as a full win, so unlike a sweep it can raise the stored progress to 1 and open the
  // next point.
  return giveRewards(player, asked.pointId, 1);
}

AnswerTo<Given> openBox(PlayerData& player, const OneSpBox& asked) {
  const std::string& id = asked.targetProgress;
  const auto box = player.world().config().row<"StageSpProgress">(id);
  if (box.isNull()) return codes::kBadRequest;
  const SpStageBoxState state = stages(player).getBoxState(id);
  if (state == SpStageBoxState::kClose) return codes::kConditionMissing;
  if (state == SpStageBoxState::kHasReceived) return codes::kAlreadyDone;
  // "Difficulty" holds the id of a point, which leads to the stage where the box is marked. A box
  // without a reward is marked too and answers with an empty list.
  player.set(stagePath(stages(player).getStageOf(box["Difficulty"].view()), "received." + id), 1);
  const std::string_view reward = box["Event"]["reward"].view();
  return Given{reward.empty() ? Value::list() : give(player, reward)};
}

}  // namespace

namespace features {

void spstage(Server& server) {
  server.canBeginAnew([](std::string_view secret) { return secret.starts_with(bestKey("")); });
  server.handle(kEnterSpStage, enter);
  server.handle(kFinishSpStage, [&server](PlayerData& player, const protocol::FightReport& report) {
    return finish(server, player, report);
  });
  server.handle(kWatchSpReport, [&server](PlayerData& player, const WatchedSpFight& asked) {
    return watchReport(server, player, asked);
  });
  server.handle(kGetBestReports,
                [&server](PlayerData& player, const OneSpPoint& asked) { return bestReports(server, player, asked); });
  server.handle(kSweepSpStage, sweep);
  server.handle(kQuickChallenge, quickChallenge);
  server.handle(kOpenSpProgressReward, openBox);
  // Each stage is reset by the rule that bears its own name. The path is built once, when the
  // reset is registered.
  for (const char* stage : {"StageSp_Gold", "StageSp_Exp", "StageSp_Food", "StageSp_Sect"})
    resetBy(server, stage, [stage, path = stagePath(stage, "used")](PlayerData& player) {
      // If a sweep has used up the last try while a fight is still open, this fight ends now. Otherwise it would use up
      // a try of the new day.
      const SpStages stages(player.world());
      // This has to run before the count is cleared below, because afterwards it would no longer
      // show that the last try was used.
      if (stages.getStageOf(kFight.opened(player)["pointId"].view()) == stage && stages.getStageLeaveTime(stage) <= 0)
        kFight.leave(player);
      if (player.at(path).number() > 0) player.set(path, 0);
    });
}

}  // namespace features
}  // namespace qel
