#include <algorithm>

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/battle/controller/MostValuable.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattleTypes.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/gameplay/activity/model/StageActivity.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "server/core/Goods.h"
#include "server/core/OpenFight.h"
#include "server/features/activity/Activities.h"
#include "server/features/debug/DebugOperations.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

// The fights of this activity that the server has begun. Each keeps {pointId, choose}.
const OpenFight kFight("encore");

/// Offers the last points of the main campaign that the player has won.
void beginEncore(PlayerData& player, const std::string& path, const ActivityRow& row) {
  std::vector<std::string> won;
  const BaseStage* play = player.world().get<Stages>().getStage(StageType::kMain);
  for (int map = play ? play->getMapCount() : 0; map >= 1; --map) {
    const BaseStageMap& scenes = *play->getMapByIndex(map);
    for (int index = scenes.getPointCount(); index >= 1; --index) {
      const BaseStagePoint* point = scenes.getPointByIndex(index);
      if (point && point->isPass() && !point->isGame()) won.push_back(point->getId());
    }
  }
  won.resize(std::min(won.size(), static_cast<std::size_t>(row.activityConfig["points"].integer())));
  Value points = Value::map();
  for (std::size_t place = 0; place < won.size(); ++place) points.set(std::to_string(place + 1), won[place]);
  player.set(path + "points", points);
  player.set(path + "score", 0);
  player.set(path + "boxes", Value::map());
}

/// The player's team for the fight, changed by the rules that he has chosen. The rule about time needs no change;
/// finish() checks it.
Value teamFor(PlayerData& player, const StageActivity& encore, const Value& choose) {
  bool hasUniqueSkills = true;
  for (std::size_t rule = 0; rule < encore.getExtra().size(); ++rule)
    if (StageActivity::isChosen(choose, rule) && encore.getExtra().at(rule)["type"].view() == "skill")
      hasUniqueSkills = false;
  Value data = battlePlayerData(player.world(), encore.teamFor(choose), StageType::kMain);
  if (hasUniqueSkills) return data;
  Value waves = Value::list();
  for (const Value& wave : data["waves"].items()) {
    Value formation = Value::list();
    for (Value member : wave["formation"].items()) {
      Value fighter = member["fighter"], skills = fighter["skills"];
      skills.erase("unique");
      fighter.set("skills", skills);
      member.set("fighter", fighter);
      formation.push(member);
    }
    waves.push(Value::map({{"formation", formation}}));
  }
  data.set("waves", waves);
  return data;
}

/// Begins a fight: {pointId, choose: a 1 for each chosen rule, else a 0} -> the data of the fight. This uses up one of
/// the day's tries, however the fight ends.
Answer enter(PlayerData& player, const std::string& path, const StageActivity& encore, const Value& param) {
  const std::string pointId = param["pointId"].text();
  if (!encore.hasPoint(pointId)) return Answer::refuse(codes::kBadRequest);
  if (encore.getTimes() <= 0) return Answer::refuse(codes::kNoTimesLeft);
  const Value team = teamFor(player, encore, param["choose"]);
  if (team["waves"].at(0)["formation"].size() == 0) return Answer::refuse(codes::kConditionMissing);
  Value choose = Value::list();
  for (std::size_t rule = 0; rule < encore.getExtra().size(); ++rule)
    choose.push(StageActivity::isChosen(param["choose"], rule) ? 1 : 0);
  player.add(path + "times", -1);
  return kFight.begin(player, Value::map({{"playerData", team}}),
                      Value::map({{"pointId", pointId}, {"choose", choose}}));
}

/// Verifies the result of a fight. After a win the answer has what the client's popup shows: {rewards, winExtra,
/// addScoreNum, mvpHero}. If the activity has ended during the fight, `path` is "": the win is still rewarded, but
/// brings no score.
Answer finish(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  const Value settings = row.activityConfig;
  return kFight.finish(
      player, readFields<protocol::FightReport>(param),
      [&player](const Value& fight) {
        const auto point = player.world().config().row<"StagePoint">(fight["pointId"].view());
        return OpenFight::Rules{stageBattle(player.world(), point, fight["playerData"])};
      },
      [&](const OpenFight::Fought& fought) -> Answer {
        Value end = writeFields(fought.end);
        if (!fought.won) return end;
        double score = settings["score"].number();
        Value extras = Value::list();
        for (std::size_t rule = 0; rule < settings["extra"].size(); ++rule) {
          Value extra = settings["extra"].at(rule);
          const bool set = StageActivity::isChosen(fought.fight["choose"], rule);
          // As on the clock that the player sees, the seconds in which the heroes enter don't count.
          const bool kept =
              extra["type"].view() != "time" || fought.battle.battle().fightTime() <= extra["value"].number() * 1000;
          extra.set("choose", set ? 1 : 0);
          extra.set("isComplete", set && kept);
          if (set && kept) score += settings["extraScore"].number();
          extras.push(extra);
        }
        if (path.empty())
          score = 0;
        else
          player.add(path + "score", score);
        end.set("rewards", give(player, settings["winReward"].text()));
        end.set("winExtra", extras);
        end.set("addScoreNum", score);
        end.set("mvpHero", mostValuableHero(fought.battle.records(), player.roleId()));
        return end;
      });
}

/// kEnter begins a fight, kFinish reports its result {battle, resultData}, kTakeBox takes the reward for a {score}.
Answer answerEncore(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  const auto& encore = modelOf<StageActivity>(player, row);
  const auto operation = param["doActivityType"].integer();
  if (operation == StageActivity::kEnter) return enter(player, path, encore, param);
  if (operation == StageActivity::kFinish) return finish(player, path, row, param);
  if (operation != StageActivity::kTakeBox) return Answer::refuse(codes::kBadRequest);
  for (const StageActivity::Box& box : encore.getBoxes()) {
    if (box.score != countOf(param["score"])) continue;
    if (box.status == ActivityTaskStatus::kGet) return Answer::refuse(codes::kAlreadyDone);
    if (box.status != ActivityTaskStatus::kFinishNotGet) return Answer::refuse(codes::kConditionMissing);
    player.set(path + "boxes." + std::to_string(box.score), 1);
    return Value::map({{"rewards", give(player, box.reward)}});
  }
  return Answer::refuse(codes::kBadRequest);
}

void endEncore(PlayerData& player, const std::string& path, const ActivityRow& row) {
  Value left = Value::list();
  for (const StageActivity::Box& box : modelOf<StageActivity>(player, row).getBoxes()) {
    if (box.status != ActivityTaskStatus::kFinishNotGet) continue;
    addReward(left, player, box.reward);
    player.set(path + "boxes." + std::to_string(box.score), 1);
  }
  mailUnclaimed(player, row, left);
}

}  // namespace

namespace kinds {

void encore(Server& server) {
  server.get<DebugOperations>().add(561, [](PlayerData& player, const Value& values) {
    return changeRunning(player, "STAGEACTIVITY", [&](const std::string& path, const ActivityRow&) {
      player.add(path + "score", values["score"].number());
    });
  });
  server.get<Activities>().add(
      "STAGEACTIVITY",
      {.begin = beginEncore,
       .newDay = [](PlayerData& player, const std::string& path,
                    const ActivityRow& row) { player.set(path + "times", row.activityConfig["times"]); },
       .act = answerEncore,
       .actAfterEnd = [](PlayerData& player, const ActivityRow& row, const Value& param) -> Answer {
         if (param["doActivityType"].integer() != StageActivity::kFinish) return Answer::refuse(codes::kNoTimesLeft);
         return finish(player, "", row, param);
       },
       .end = endEncore});
}

}  // namespace kinds
}  // namespace qel
