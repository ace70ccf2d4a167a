// Rankings, and the bows before who leads them.
#include "protocol/rank.h"

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/adventure/model/AdventureStage.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/rank/model/Worship.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "server/core/Goods.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/rank/Ranks.h"
#include "server/features/rank/StageRecords.h"

namespace qel {
namespace {

using namespace protocol::rank;
namespace codes = protocol::develop;

double topCombat(PlayerData& person) { return CombatSystem(person.world()).topHeroesCombat(); }

double stageStars(PlayerData& person) {
  const Stages& stages = person.world().get<Stages>();
  double stars = 0;
  for (const std::string_view type : {StageType::kNormal, StageType::kElite, StageType::kHard})
    if (const BaseStage* stage = stages.getStage(type))
      for (int map = 1; map <= stage->getMapCount(); ++map) stars += stage->getMapByIndex(map)->getCurrentStarCount();
  return stars;
}

double roadStars(PlayerData& person) {
  const AdventureStage road(person.world());
  double stars = 0;
  for (const std::string& point : road.getPointIds()) stars += road.getStarCount(point);
  return stars;
}

/// The road opens a stop a level from 28 on, and not everybody has three good teams.
double likelyRoadStars(const Neighbour& one, double level) {
  return level < 28 ? 0.0 : floorFixed((level - 27) * (1.2 + 1.2 * one.lot("road")));
}

double bestHero(PlayerData& person) {
  double best = 0;
  for (const auto& [id, hero] : person.world().get<HeroList>().getHeros()) best = std::max(best, hero->getCombat());
  return best;
}

/// Of a neighbour's level: three stars for most of the points that it opens.
double likelyStars(const Neighbour& one, double level) {
  return floorFixed((level * 2 + 8) * (2.2 + 0.8 * one.lot("stars")));
}

void addRankings(Server& server) {
  auto& ranks = server.get<Ranks>();
  const auto& town = server.get<Neighbours>();
  const auto combatOf = [&town](const Neighbour& one, double level) { return town.combat(one, level); };
  ranks.add(listKey(kCombat), {topCombat, combatOf});
  ranks.add(listKey(kBlockStar), {stageStars, likelyStars});
  ranks.add(listKey(kAdventureStars), {roadStars, likelyRoadStars});
  ranks.add(listKey(kHeroCombat),
            {bestHero, [&town](const Neighbour& one, double level) { return town.bestHero(one, level).combat; }});
  ranks.add(listKey(kHeritage),
            {[](PlayerData& person) { return person.world().get<HeritageHallList>().getTotalValue(); },
             [](const Neighbour& one, double level) {
               return level < 42 ? 0.0 : floorFixed((level - 41) * (10 + 20 * one.lot("heritage")));
             }});
  for (const std::string& id : server.world().config().getKeysOfTable("HeroBase"))
    ranks.add(
        listKey(kHero, id),
        {[id](PlayerData& person) {
           const Hero* hero = person.world().get<HeroList>().getHeroById(id);
           return hero ? hero->getCombat() : 0.0;
         },
         [&town, id](const Neighbour& one, double level) { return town.hero(one, level, id).combat; },
         [&server, &town, id](std::string_view roleId, Value& row) {
           row.set("heroCombat", row["value"]);
           if (const Neighbour* one = town.neighbour(roleId)) {
             const Neighbours::GrownHero hero = town.hero(*one, one->level(floorFixed(town.age())), id);
             row.set("heroInfo", Value::map({{id, Value::list({id, hero.level, hero.star, hero.quality})}}));
           } else if (const Value hero = server.read(roleId, "player.develop")["heroes"][id]; hero.isMap()) {
             row.set("heroInfo", Value::map({{id, Value::list({id, hero["level"], hero["star"], hero["quality"]})}}));
           }
         }});
}

Answer page(Server& server, Request request, std::string_view key) {
  const Value& params = request.params;
  const int from = countOf(params["start"]), to = countOf(params["end"]);
  auto& ranks = server.get<Ranks>();
  if (!from || to < from) return Answer::refuse(codes::kBadRequest);
  if (!ranks.has(key)) return Value::map({{"rows", Value::list()}, {"total", 0}});  // nobody has been ranked there
  return ranks.page(request.player, key, from, to);
}

/// One bow: `key` names the counter of the day.
Answer worship(Server& server, Request request, const std::string& list, const std::string& key) {
  PlayerData& player = request.player;
  const std::string target = request.params["targetRid"].text();
  const Worship rules(player.world());
  if (!Worship::isWorshipped(list) || target == player.roleId() || !server.get<Ranks>().rankOf(list, target))
    return Answer::refuse(codes::kBadRequest);
  const std::string path = "player.playerWorship.dailyWorship." + key;
  if (player.at(path).integer() >= rules.timesADay()) return Answer::refuse(codes::kNoTimesLeft);
  const double used = player.add(path, 1);
  return Value::map({{"worshipNum", used}, {"rewards", give(player, rules.reward())}});
}

Answer worshipAll(Server& server, Request request) {
  PlayerData& player = request.player;
  const Worship rules(player.world());
  double times = 0;
  for (const std::string& list : Worship::lists()) {
    const std::string first = server.get<Ranks>().has(list) ? server.get<Ranks>().head(list) : "";
    const std::string path = "player.playerWorship.dailyWorship." + Worship::counterOf(list);
    const double left = static_cast<double>(rules.timesADay()) - player.at(path).number();
    if (first.empty() || first == player.roleId() || left <= 0) continue;
    player.add(path, left);
    times += left;
  }
  if (times == 0) return Answer::refuse(codes::kNoTimesLeft);
  return Value::map({{"all_rewards", give(player, Amounts{{rules.reward()[0].id, rules.reward()[0].amount *
                                                                                     static_cast<std::int64_t>(times)}})
                                         .at(0)}});
}

void tellHeads(Server& server, PlayerData& player) {
  Value heads = Value::map();
  for (const std::string& list : Worship::lists())
    if (server.get<Ranks>().has(list))
      heads.set(Worship::counterOf(list), Value::map({{"rid", server.get<Ranks>().head(list)}}));
  player.push(kPushHeads, Value::map({{"heads", heads}}));
}

}  // namespace

namespace features {

void rank(Server& server) {
  const auto pretend = [&server](PlayerData&, const Value& values) {
    const std::string key = listKey(static_cast<int>(values["rankType"].integer()), values["subId"].view());
    return server.get<Ranks>().pretend(key, static_cast<int>(values["count"].integer()), values["min"].number(),
                                       values["max"].number());
  };
  server.get<DebugOperations>().add(400, [pretend](PlayerData& player, const Value& values) {
    Value strongest = values;
    strongest.set("rankType", static_cast<int>(kCombat));
    return pretend(player, strongest);
  });
  for (const int number : {413, 414}) server.get<DebugOperations>().add(number, pretend);  // 414 names nobody: empty
  addRankings(server);
  const auto handle = [&](int opcode, std::string (*key)(const Value& params)) {
    server.handle(opcode, [&server, key](Request request) { return page(server, request, key(request.params)); });
  };
  handle(kRankData, [](const Value& params) { return listKey(static_cast<int>(params["type"].integer())); });
  server.handle(kSubRankData, [&server](Request request) -> Answer {
    const Value& params = request.params;
    const int type = static_cast<int>(params["type"].integer());
    if (type != kStagePoint) return page(server, request, listKey(type, params["subId"].text()));
    const int from = countOf(params["start"]), to = countOf(params["end"]);
    if (!from || to < from) return Answer::refuse(codes::kBadRequest);
    return server.get<StageRecords>().page(request.player, params["subId"].text(), from, to);
  });
  server.handle(kStageRankReport, [&server](Request request) -> Answer {
    const Value& params = request.params;
    const Value records =
        server.get<StageRecords>().replay(params["rid"].text(), params["pointId"].text(), params["teamId"].text());
    if (records.isNull()) return Answer::refuse(codes::kConditionMissing);
    return Value::map({{"records", records}});
  });
  handle(kArenaRank, [](const Value& params) { return listKey(kArena, params["subId"].text()); });
  handle(kArenaGroupRank, [](const Value& params) {
    return listKey(kArenaChaoJi, params["subId"].text() + "." + params["groupId"].text());
  });
  handle(kMythLineRank, [](const Value& params) { return listKey(kMythDp, params["subId"].text()); });
  handle(kClubArenaRank, [](const Value&) { return listKey(kClubArena); });

  server.handle(kWorship, [&server](Request request) {
    const std::string list = listKey(static_cast<int>(request.params["type"].integer()));
    return worship(server, request, list, Worship::counterOf(list));
  });
  server.handle(kSubWorship, [&server](Request request) {
    const std::string list =
        listKey(static_cast<int>(request.params["type"].integer()), request.params["subId"].text());
    return worship(server, request, list, Worship::counterOf(list));
  });
  server.handle(kOnekeyWorship, [&server](Request request) { return worshipAll(server, request); });
  server.onNewDay([&server](PlayerData& player) {
    player.set("player.playerWorship", Value::map({{"dailyWorship", Value::map()}}));
    tellHeads(server, player);
  });
  server.onLogin([&server](PlayerData& player) { tellHeads(server, player); });
}

}  // namespace features
}  // namespace qel
