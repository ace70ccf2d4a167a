#include "protocol/myth.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/ResetRow.h"
#include "protocol/develop.h"
#include "protocol/rank.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "server/core/Goods.h"
#include "server/core/Timing.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/myth/LikelyRun.h"
#include "server/features/myth/MothWeek.h"
#include "server/features/myth/MythFinds.h"
#include "server/features/myth/MythMode.h"
#include "server/features/rank/Ranks.h"
#include "server/neighbours/Neighbours.h"
#include "server/neighbours/SmallTalk.h"

namespace qel {
namespace {

using namespace protocol::myth;
namespace codes = protocol::develop;

constexpr const char* kTries = "Myth_Times";

std::int64_t triesADay(PlayerData& player) { return player.world().config().row<ResetRow>(kTries).beginsWith(); }

/// An answer to a request that changed the run beside its floor.
Answer changed(MythMode& mode) {
  Value changes = Value::map();
  mode.report(changes);
  return Value::map({{"d", changes}});
}

Answer enter(Request request) {
  MythMode mode(request.player);
  GridPlay play(request.player, MythMode::kName, mode);
  return mode.state(play);
}

/// Floors before the stretch count as swept. `finds` gets those that were completed on the way.
Value payPassed(PlayerData& player, MythMode& mode, Value& finds) {
  const MythCompany company = mode.company();
  const auto first = static_cast<int>(company.point()["First"].integer(1));
  if (first <= 1) return Value::list();
  const Value& last = company.floorRow(first - 1);
  for (const Value& find : MythFinds(player).countPassed(company.map()["Id"].text(), last["DPTaskSchedule"]))
    finds.push(find["id"]);
  Value rewards = Value::list();
  for (const char* part : {"SweepReward", "SweepGrowPoint"})
    append(rewards, mode.bring(rewardContent(player.world(), last[part].view())));
  return rewards;
}

Answer setOut(Request request) {
  PlayerData& player = request.player;
  ConfigReader& config = player.world().config();
  const Value& point = config.getRecordById("MythPoint", request.params["pointId"].text());
  if (!point.isMap()) return Answer::refuse(codes::kBadRequest);
  MythMode mode(player);
  if (mode.run.open()) return Answer::refuse(codes::kAlreadyDone);
  const Value& map = config.getRecordById("MythMap", point["Map"].view());
  if (!SystemKeeper(player.world()).isConditionReached(map["UnlockCondition"])) return Answer::refuse(codes::kLocked);
  for (const Value& before : point["Condition"].items()) {
    const auto last =
        static_cast<std::int64_t>(config.getDataByNameIdAndKey("MythPoint", before.view(), "Room").size());
    if (player.at(mythPath("points." + before.text())).integer() < last) return Answer::refuse(codes::kLocked);
  }
  const std::string times = mythPath("times");
  const std::int64_t left = player.at(times).isNull() ? triesADay(player) : player.at(times).integer();
  if (left <= 0) return Answer::refuse(codes::kNoTimesLeft);
  player.set(times, left - 1);

  const std::string mapId = map["Id"].text();
  MythFinds(player).begin(mapId);
  mode.run.pointId = point["Id"].text();
  mode.run.floor = static_cast<int>(point["First"].integer(1));
  const double flair = mode.company().perk("rage");
  for (const std::string& id : mode.company().firstSix()) mode.add(id, flair);
  mode.run.company[map["Chief"].at(0).text()].chief = true;
  mode.run.team = mode.company().bestTeam();
  for (const auto& [item, perk] : {std::pair{"MI_Biscuit", "biscuit"}, std::pair{"MI_Scissors", "scissors"}})
    if (const auto amount = static_cast<int>(mode.company().perk(perk)); amount > 0) mode.run.pockets[item] = amount;
  Value finds = Value::list();
  const Value rewards = payPassed(player, mode, finds);
  GridPlay play(player, MythMode::kName, mode);
  play.enter(mode.makeFloor());
  mode.did("Condi_mythReachSpecFloorDp", 1, {std::to_string(mode.run.floor)});
  mode.store();
  Value state = mode.state(play);
  state.set("rewards", rewards);
  state.set("finds", finds);
  state.set("reached", mode.completed());
  return state;
}

Answer actions(Request request) {
  MythMode mode(request.player);
  if (!mode.run.open()) return Answer::refuse(codes::kBadRequest);
  return GridPlay(request.player, MythMode::kName, mode).act(request.params);
}

Answer saveTeam(Request request) {
  MythMode mode(request.player);
  auto team = MythMode::readTeam(request.params["team"]);
  if (const int code = mode.checkTeam(team)) return Answer::refuse(code);
  mode.run.team = std::move(team);
  return changed(mode);
}

Answer autoTeam(Request request) {
  const MythMode mode(request.player);
  if (!mode.run.open()) return Answer::refuse(codes::kBadRequest);
  Value wave = Value::map();
  for (const auto& [position, id] : mode.company().bestTeam()) wave.set(position, id);
  return Value::map({{"team", Value::map({{"waves", Value::list({wave})}, {"sub", Value::map()}})}});
}

/// Up again: the folded that were chosen, heroes who come after us, and always the lead.
Answer revive(Request request) {
  PlayerData& player = request.player;
  ConfigReader& config = player.world().config();
  MythMode mode(player);
  if (!mode.run.fallen()) return Answer::refuse(codes::kConditionMissing);
  const int used = mode.run.revives;
  if (used >= config.constant("Myth_MaxRevive").integer()) return Answer::refuse(codes::kNoTimesLeft);
  const std::int64_t type = request.params["reviveType"].integer();
  const Value& option = config.constant("Myth_ReviveConfig").at(static_cast<std::size_t>(type - 1));
  const Value& chosen = request.params["chooseHeroes"];
  if (type < 1 || !option.isMap() || static_cast<std::int64_t>(chosen.size()) > option["hero"].integer())
    return Answer::refuse(codes::kBadRequest);

  std::vector<std::string> up;
  for (const Value& hero : chosen.items()) {
    const std::string fighter = mode.company().fighterOf(hero.view());
    if (fighter.empty() || std::find(up.begin(), up.end(), fighter) != up.end())
      return Answer::refuse(codes::kBadRequest);
    up.push_back(fighter);
  }
  const Value& prices = option["price"];
  const Value& price = prices.at(std::min(static_cast<std::size_t>(used), prices.size() - 1));
  if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), price.integer()}}))
    return Answer::refuse(code);
  ++mode.run.revives;
  for (auto& [id, fighter] : mode.run.company)
    if (fighter.chief) up.push_back(id);
  for (const std::string& id : up) {
    if (!mode.run.company.contains(id)) mode.add(id, 0);
    MythRun::Fighter& fighter = mode.run.company[id];
    fighter = {.hp = 1, .rp = 400, .chief = fighter.chief};
  }
  mode.run.team = mode.company().bestTeam();
  if (const double dust = option["growPoint"].number(); dust > 0)
    mode.give(Value::list({Value::map({{"type", 7}, {"code", "0"}, {"amount", dust}})}));
  return changed(mode);
}

Answer goHome(Request request) {
  MythMode mode(request.player);
  if (!mode.run.open()) return Answer::refuse(codes::kBadRequest);
  GridPlay play(request.player, MythMode::kName, mode);
  play.endFight();  // whoever leaves a fight for home has fought it
  return mode.goHome(play);
}

Answer learn(Request request) {
  PlayerData& player = request.player;
  const std::string id = request.params["id"].text();
  const Value& row = player.world().config().getRecordById("MythGrow", id);
  if (!row.isMap()) return Answer::refuse(codes::kBadRequest);
  const std::string path = mythPath("grow." + id);
  const std::int64_t level = player.at(path).integer();
  if (level >= row["MaxLevel"].integer()) return Answer::refuse(codes::kLevelLimit);
  for (const Value& before : row["UnlockCondition"].items())
    if (player.at(mythPath("grow." + before["id"].text())).integer() < 1) return Answer::refuse(codes::kLocked);
  const Value& price = row["Cost"].at(static_cast<std::size_t>(level));
  if (const int code = spend(player, {{std::string(CurrencyIdKind::kMythGrow), price.integer()}}))
    return Answer::refuse(code);
  player.set(path, level + 1);
  return Value::map({{"skillBook", Value::map({{id, Value::map({{"level", level + 1}})}})}});
}

Answer buyPerks(Request request) {
  MythMode mode(request.player);
  const Value& offer = request.player.world().config().constant("Myth_BuyPerks");
  if (!mode.run.open()) return Answer::refuse(codes::kConditionMissing);
  const Value& price = offer["price"].at(static_cast<std::size_t>(mode.run.perksBought));
  if (price.isNull()) return Answer::refuse(codes::kNoTimesLeft);
  if (const int code = spend(request.player, {{std::string(CurrencyIdKind::kDiamond), price.integer()}}))
    return Answer::refuse(code);
  ++mode.run.perksBought;
  mode.store();
  give(request.player, Amounts{{std::string(CurrencyIdKind::kMythGrow), offer["amount"].integer()}});
  return Value::map({{"skillBook", Value::map()}, {"buyPerksTimes", mode.run.perksBought}});
}

// --- rankings

void rankings(Server& server) {
  ConfigReader& config = server.world().config();
  const auto likely = [&server](const std::string& map, const Neighbour& one, double level) {
    return likelyScore(server, map, one, level);
  };
  const auto scoreOn = [](PlayerData& person, const std::string& map) {
    return person.at(mythPath("best." + map + ".score")).number();
  };
  const std::vector<std::string> maps = config.getKeysOfTable("MythMap");
  const Ranks::Ranking total{[=](PlayerData& person) {
                               double score = 0;
                               for (const std::string& map : maps) score += scoreOn(person, map);
                               return score;
                             },
                             [=](const Neighbour& one, double level) {
                               double score = 0;
                               for (const std::string& map : maps) score += likely(map, one, level);
                               return score;
                             }};
  Ranks& ranks = server.get<Ranks>();
  ranks.add(protocol::rank::listKey(protocol::rank::kMythTotalScore), total);
  ranks.add(protocol::rank::kMythTotalRank, total);
  for (const std::string& map : maps)
    ranks.add(protocol::rank::listKey(protocol::rank::kMythDp, map),
              {[=](PlayerData& person) { return scoreOn(person, map); },
               [=](const Neighbour& one, double level) { return likely(map, one, level); }});
}

}  // namespace

namespace features {

void myth(Server& server) {
  const std::pair<int, Answer (*)(Request)> handlers[] = {
      {kEnter, enter},
      {kSetOut, setOut},
      {kActions, actions},
      {kSaveTeam, saveTeam},
      {kAutoTeam, autoTeam},
      {kRevive, revive},
      {kGoHome, goHome},
      {kLearnSkill, learn},
      {kBuyPerks, buyPerks},
      {kTakeDpReward, [](Request request) {
         const std::string map = request.params["mapId"].text();
         return MythFinds(request.player).take(map, static_cast<int>(request.params["index"].integer()));
       }}};
  for (const auto& [opcode, handler] : handlers)
    server.handle(opcode, [handler = handler](Request request) -> Answer {
      if (!SystemKeeper(request.player.world()).isUnlock("Myth_System")) return Answer::refuse(codes::kLocked);
      return handler(request);
    });
  resetBy(server, kTries, mythPath("times"));
  rankings(server);
  server.get<SmallTalk>().learn([&server, &town = server.get<Neighbours>()](const Neighbour& one, Value& facts) {
    if (facts["rose"].integer() == 0) return;  // hardly stronger than yesterday
    const double day = floorFixed(town.age());
    const int floor = likelyFloor(server, one, one.level(day));
    if (floor > likelyFloor(server, one, one.level(std::max(day - 1, 0.0)))) facts.set("moth", floor);
  });
  auto& week = server.get<MothWeek>();
  auto& debug = server.get<DebugOperations>();
  debug.add(282, [&server, &week](PlayerData& player, const Value& values) {
    const auto typed = [&values](const char* name) {
      return static_cast<std::size_t>(std::clamp<std::int64_t>(values[name].integer(), 0, 100));
    };
    PlayerData* other = server.player(values["uid"].text());
    return week.sendOut(other ? *other : player, typed("clubCount"), typed("playerCount"));
  });
  constexpr int kMothWeek = 23;
  debug.add(414, kMothWeek,
            [&week](PlayerData& player, const Value& values) { return week.empty(player, values["subId"].text()); });
}

}  // namespace features
}  // namespace qel
