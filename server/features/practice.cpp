#include "protocol/practice.h"

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/extensions/PracticeBattle.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/practice/model/StagePractices.h"
#include "server/core/Goods.h"

namespace qel {
namespace {

using namespace protocol::practice;
namespace codes = protocol::develop;

constexpr const char* kOpenLesson = "practice.battle";  // {pointId, logicSeed, dataSeed}

std::string pathOf(const StagePracticePoint& point, std::string_view field = {}) {
  const std::string path = pointPath(point.getMapId(), point.getId());
  return field.empty() ? path : path + "." + std::string(field);
}

StagePracticePoint* pointOf(Request request) {
  return request.player.world().get<StagePractices>().getPointById(request.params["pointId"].view());
}

void openPoints(PlayerData& player) {
  if (!SystemKeeper(player.world()).isUnlock("Stage_Practice")) return;
  for (const StagePractices::Map& map : player.world().get<StagePractices>().maps())
    for (const auto& point : map.points)
      if (point->isLock() && player.world().get<StagePractices>().mayOpen(*point))
        player.set(pathOf(*point), Value::map({{"stars", 0}}));
}

Answer enter(Request request) {
  const StagePracticePoint* point = pointOf(request);
  if (!point) return Answer::refuse(codes::kBadRequest);
  if (point->isLock()) return Answer::refuse(codes::kLocked);
  World& world = request.player.world();
  Value battle = Value::map();
  battle.set("logicSeed", world.random().random(1, 1 << 30));
  battle.set("dataSeed", world.random().random(1, 1 << 30));
  Value open = battle;
  open.set("pointId", point->getId());
  request.player.secret(kOpenLesson) = open;
  return battle;
}

/// A reward becomes due once; a row without one never has any.
void makeDue(PlayerData& player, const StagePracticePoint& point, const char* field, const char* reward,
             SPracticeRewardState now) {
  if (now != SPracticeRewardState::kNotCanGet) return;
  const bool any = !point.getConfig()[reward].text().empty();
  player.set(pathOf(point, field),
             static_cast<int>(any ? SPracticeRewardState::kCanGet : SPracticeRewardState::kNotHasReward));
}

Answer finish(Request request) {
  PlayerData& player = request.player;
  const Value open = player.secret(kOpenLesson);
  const StagePracticePoint* point = pointOf(request);
  if (!point || open["pointId"].view() != point->getId())
    return Answer::refuse(GS_BATTLE_VERIFY_ERROR1, "no such battle");
  const Value& row = point->getConfig();
  const auto battle = verifyBattle(practiceBattle(player.world(), row, player.roleId()),
                                   {open["logicSeed"].integer(), open["dataSeed"].integer()},
                                   request.params["resultData"], lessonOf(row));
  if (!battle) return Answer::refuse(GS_BATTLE_VERIFY_ERROR1, "no inputs");
  player.secret(kOpenLesson) = {};
  const int result = battle->result()->result;
  if (result != request.params["resultData"]["result"].integer())
    return Answer::refuse(GS_BATTLE_VERIFY_ERROR2, "another result");
  if (result != kBattleSideA) return Value::map({{"result", result}, {"stars", 0}});

  const BattleSummary summary = battle->summary(true);
  const auto own = summary.players.find(player.roleId());
  const int fallen = own == summary.players.end() ? 0 : own->second.unitsDeath;
  Value met = Value::list();
  int number = 0;
  for (const Value& condition : row["StarCondition"].items()) {
    ++number;
    const bool before = point->getStarIds().contains(number);
    if (before || condition["type"].view() != "Death" || fallen < condition["value"].number()) met.push(number);
  }
  const int stars = static_cast<int>(met.size());
  const double time = battle->frame() * rules::kFrame, best = player.at(pathOf(*point, "time")).number();
  player.set(pathOf(*point, "passed"), true);
  player.set(pathOf(*point, "starIds"), met);
  player.set(pathOf(*point, "stars"), stars);
  if (best <= 0 || time < best) player.set(pathOf(*point, "time"), time);
  makeDue(player, *point, "firstPassReward", "PassReward", point->getFirstPassState());
  if (stars == number) makeDue(player, *point, "fullStarReward", "StarReward", point->getFullStarReward());
  openPoints(player);
  player.did({DeedKind::kPractice, 1, {point->getId()}});
  return Value::map({{"result", result}, {"stars", stars}});
}

Answer takeReward(Request request) {
  const StagePracticePoint* point = pointOf(request);
  const std::string kind = request.params["kind"].text();
  const bool full = kind == "fullStarReward";
  if (!point || (!full && kind != "firstPassReward")) return Answer::refuse(codes::kBadRequest);
  const SPracticeRewardState state = full ? point->getFullStarReward() : point->getFirstPassState();
  if (state == SPracticeRewardState::kHasGet) return Answer::refuse(codes::kAlreadyDone);
  if (state != SPracticeRewardState::kCanGet) return Answer::refuse(codes::kConditionMissing);
  const std::string reward = point->getConfig()[full ? "StarReward" : "PassReward"].text();
  request.player.set(pathOf(*point, kind), static_cast<int>(SPracticeRewardState::kHasGet));
  return Value::map({{"reward", give(request.player, reward)}});
}

Answer quickest(Server& server, Request request) {
  const StagePracticePoint* point = pointOf(request);
  if (!point) return Answer::refuse(codes::kBadRequest);
  Value best = Value::map();
  for (const std::string& id : server.roleIds()) {
    const PlayerData* other = server.player(id);
    const double time = other ? other->at(pathOf(*point, "time")).number() : 0;
    if (time <= 0 || (best.has("value") && time >= best["value"].number())) continue;
    best = Value::map({{"value", time}});
    best.set("avatar", other->at("player.headImg").text());
    best.set("nickname", other->at("player.nickname").text());
  }
  return best;
}

}  // namespace

namespace features {

void practice(Server& server) {
  server.handle(kOpenPractice, [](Request request) {
    openPoints(request.player);
    return Answer();
  });
  server.handle(kEnterPractice, enter);
  server.handle(kFinishPractice, finish);
  server.handle(kGetPracticeReward, takeReward);
  server.handle(kGetPracticeBest, [&server](Request request) { return quickest(server, request); });
  server.onLogin(openPoints);
}

}  // namespace features
}  // namespace qel
