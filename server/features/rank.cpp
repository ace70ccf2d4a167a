// Rankings, and the bows before the players who lead them.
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
  // A stage type that the player's world doesn't have adds nothing. Maps are counted from 1 up to
  // and including getMapCount().
  for (const std::string_view type : {StageType::kNormal, StageType::kElite, StageType::kHard})
    if (const BaseStage* stage = stages.getStage(type))
      for (int map = 1; map <= stage->getMapCount(); ++map) stars += stage->getMapByIndex(map)->getCurrentStarCount();
  return stars;
}

double adventureStars(PlayerData& person) {
  const AdventureStage road(person.world());
  double stars = 0;
  for (const std::string& point : road.getPointIds()) stars += road.getStarCount(point);
  return stars;
}

/// The stars that a neighbour of this level has in the mode `adventure`. From level 28 on each level opens a point
/// there, and not everybody has three good teams.
double likelyAdventureStars(const Neighbour& one, double level) {
  // At level 30 with a random number of 0.5 this is 3 * 1.8 = 5.4 before rounding. The number is
  // drawn under the name "road", apart from the one for "stars" in likelyStars().
  return level < 28 ? 0.0 : floorFixed((level - 27) * (1.2 + 1.2 * one.randomFor("road")));
}

/// A row's `heroInfo`: how far somebody's hero has grown. Null when he doesn't have that hero.
Value grownHero(Server& server, std::string_view roleId, const std::string& id) {
  const auto& town = server.get<Neighbours>();
  // Neighbours have no stored data: their heroes are worked out from the level they have at the
  // town's present age. For real players the stored values are read.
  if (const Neighbour* one = town.neighbour(roleId)) {
    const Neighbours::GrownHero hero = town.hero(*one, one->level(floorFixed(town.age())), id);
    return Value::map({{id, Value::list({id, hero.level, hero.star, hero.quality})}});
  }
  const Value hero = server.read(roleId, "player.develop")["heroes"][id];
  if (!hero.isMap()) return {};
  return Value::map({{id, Value::list({id, hero["level"], hero["star"], hero["quality"]})}});
}

/// The id of somebody's strongest hero; "" for none.
std::string bestHeroOf(Server& server, std::string_view roleId) {
  const auto& town = server.get<Neighbours>();
  // The same level as in grownHero(), so the hero named here and the growth shown for it fit
  // together.
  if (const Neighbour* one = town.neighbour(roleId)) return town.bestHero(*one, one->level(floorFixed(town.age()))).id;
  const Value values = server.get<Ranks>().valuesOf(roleId);
  std::string best;
  // Compares the values that Ranks last stored for this player, under the same keys as the
  // rankings added for each hero. A tie keeps the hero that comes first in the table, and a hero
  // without a value can't win.
  for (const std::string& id : server.world().config().getKeysOfTable("HeroBase"))
    if (values[listKey(kHero, id)].number() > values[listKey(kHero, best)].number()) best = id;
  return best;
}

double bestHero(PlayerData& person) {
  // Without heroes this stays 0, and Ranks leaves values of 0 out of its lists.
  double best = 0;
  for (const auto& [id, hero] : person.world().get<HeroList>().getHeros()) best = std::max(best, hero->getCombat());
  return best;
}

/// The stars that a neighbour of this level has in stages: three for most of the points that are open by then.
double likelyStars(const Neighbour& one, double level) {
  // At level 10 with a random number of 0.5 this is 28 * 2.6 = 72.8 before rounding.
  return floorFixed((level * 2 + 8) * (2.2 + 0.8 * one.randomFor("stars")));
}

// Gives Ranks the rules for each ranking: first how to read the value from a real player's world,
// then how to work it out for a neighbour of a given level, and for some a third function that
// adds fields to a finished row. Ranks calls them later, so what they capture by reference has to
// live on.
void addRankings(Server& server) {
  auto& ranks = server.get<Ranks>();
  const auto& town = server.get<Neighbours>();
  const auto combatOf = [&town](const Neighbour& one, double level) { return town.combat(one, level); };
  ranks.add(listKey(kCombat), {topCombat, combatOf});
  ranks.add(listKey(kBlockStar), {stageStars, likelyStars});
  ranks.add(listKey(kAdventureStars), {adventureStars, likelyAdventureStars});
  ranks.add(listKey(kHeroCombat),
            {bestHero, [&town](const Neighbour& one, double level) { return town.bestHero(one, level).combat; },
             [&server](std::string_view roleId, Value& row) {
               const std::string id = bestHeroOf(server, roleId);
               // Without a hero the row keeps the avatar it already has.
               if (id.empty()) return;
               row.set("avatar", id);
               row.set("heroInfo", grownHero(server, roleId, id));
             }});
  ranks.add(listKey(kHeritage),
            {[](PlayerData& person) { return person.world().get<HeritageHallList>().getTotalValue(); },
             [](const Neighbour& one, double level) {
               // The first value appears at level 42. At level 45 with a random number of 0.5 it
               // is 4 * 20 = 80.
               return level < 42 ? 0.0 : floorFixed((level - 41) * (10 + 20 * one.randomFor("heritage")));
             }});
  // One ranking for each hero of the table. The lambdas copy `id`, because they are called long
  // after this loop has ended.
  for (const std::string& id : server.world().config().getKeysOfTable("HeroBase"))
    ranks.add(listKey(kHero, id),
              {[id](PlayerData& person) {
                 const Hero* hero = person.world().get<HeroList>().getHeroById(id);
                 return hero ? hero->getCombat() : 0.0;
               },
               [&town, id](const Neighbour& one, double level) { return town.hero(one, level, id).combat; },
               [&server, id](std::string_view roleId, Value& row) {
                 // Ranks::row() sets "value" before it calls this function, so it can be copied
                 // here.
                 row.set("heroCombat", row["value"]);
                 row.set("heroInfo", grownHero(server, roleId, id));
               }});
}

using Page = AnswerTo<Written<RankPage>>;

// Serves all request types that have `start` and `end`. Both places count, so a page with equal
// ends has one row.
template <class Asked>
Page page(Server& server, PlayerData& player, std::string_view key, const Asked& asked) {
  auto& ranks = server.get<Ranks>();
  if (asked.end < asked.start) return codes::kBadRequest;
  // A ranking that nobody has entered is empty.
  if (!ranks.has(key)) return Answer(Value::map({{"rows", Value::list()}, {"total", 0}}));
  return Answer(ranks.page(player, key, static_cast<int>(asked.start), static_cast<int>(asked.end)));
}

AnswerTo<Bowed> bow(Server& server, PlayerData& player, const Bow& asked) {
  const std::string list = listKey(asked.type, asked.subId.value_or(""));
  const Worship rules(player.world());
  // A bow needs a ranking that takes bows and a target other than the player who stands in it
  // right now; rankOf() gives 0 for somebody who isn't listed.
  if (!Worship::isWorshipped(list) || asked.targetRid == player.roleId() ||
      !server.get<Ranks>().rankOf(list, asked.targetRid))
    return codes::kBadRequest;
  const std::string path = "player.playerWorship.dailyWorship." + Worship::counterOf(list);
  // The counter belongs to the ranking, not to the target, so bows before different players of one
  // ranking use up the same daily number. The new day's handler below empties the counters.
  if (player.at(path).integer() >= rules.timesADay()) return codes::kNoTimesLeft;
  const auto used = static_cast<int>(player.add(path, 1));
  return Bowed{used, give(player, rules.reward())};
}

// Uses up all bows left today before the leaders of all rankings that take them, and pays for them
// in one sum.
AnswerTo<BowedToAll> bowToAll(Server& server, PlayerData& player) {
  const Worship rules(player.world());
  double times = 0;
  for (const std::string& list : Worship::lists()) {
    const std::string first = server.get<Ranks>().has(list) ? server.get<Ranks>().leaderOf(list) : "";
    const std::string path = "player.playerWorship.dailyWorship." + Worship::counterOf(list);
    const double left = static_cast<double>(rules.timesADay()) - player.at(path).number();
    // A ranking that is empty, led by the player or used up is skipped, and its counter stays as
    // it is, so bows can still be made there if the leader changes today.
    if (first.empty() || first == player.roleId() || left <= 0) continue;
    player.add(path, left);
    times += left;
  }
  if (times == 0) return codes::kNoTimesLeft;
  // Only the first entry of the reward is multiplied and given. With 5 bows left in all and an
  // amount of 20, the player gets 100 at once.
  const Amount one = rules.reward()[0];
  return BowedToAll{give(player, Amounts{{one.id, one.amount * static_cast<std::int64_t>(times)}}).at(0)};
}

void tellLeaders(Server& server, PlayerData& player) {
  Value heads = Value::map();
  for (const std::string& list : Worship::lists())
    if (server.get<Ranks>().has(list))
      heads.set(Worship::counterOf(list), Value::map({{"rid", server.get<Ranks>().leaderOf(list)}}));
  player.push(kPushLeaders, Leaders{heads});
}

}  // namespace

namespace features {

void rank(Server& server) {
  // Shared by three debug commands; the text that fillWithNeighbours() returns is empty on success
  // and otherwise tells what went wrong.
  const auto fillRanking = [&server](PlayerData&, const Value& values) {
    const std::string key = listKey(values["rankType"].asInt(), values["subId"].view());
    return server.get<Ranks>().fillWithNeighbours(key, values["count"].asInt(), values["min"].number(),
                                                  values["max"].number());
  };
  server.get<DebugOperations>().add(400, [fillRanking](PlayerData& player, const Value& values) {
    // Command 400 is for the ranking by combat alone, so whatever rank type it was given is
    // overwritten in a copy.
    Value strongest = values;
    strongest.set("rankType", static_cast<int>(kCombat));
    return fillRanking(player, strongest);
  });
  // Command 414 names no number of neighbours, so it empties the ranking.
  for (const int number : {413, 414}) server.get<DebugOperations>().add(number, fillRanking);
  addRankings(server);
  server.handle(kRankData, [&server](PlayerData& player, const RankOf& asked) {
    return page(server, player, listKey(asked.type), asked);
  });
  server.handle(kSubRankData, [&server](PlayerData& player, const SubRankOf& asked) -> Page {
    // Records of a single stage are kept by StageRecords, not by Ranks, so this branch has to
    // check the range itself instead of leaving it to page().
    if (asked.type != kStagePoint) return page(server, player, listKey(asked.type, asked.subId), asked);
    if (asked.end < asked.start) return codes::kBadRequest;
    return Answer(server.get<StageRecords>().page(player, asked.subId, static_cast<int>(asked.start),
                                                  static_cast<int>(asked.end)));
  });
  server.handle(kStageRankReport, [&server](PlayerData&, const QuickFight& asked) -> AnswerTo<Records> {
    const Value records = server.get<StageRecords>().replay(asked.rid, asked.pointId, asked.teamId);
    if (records.isNull()) return codes::kConditionMissing;
    return Records{records};
  });
  server.handle(kArenaRank, [&server](PlayerData& player, const PartOf& asked) {
    return page(server, player, listKey(kArena, asked.subId), asked);
  });
  server.handle(kArenaGroupRank, [&server](PlayerData& player, const CampOf& asked) {
    // The group is part of the key, so each group has a ranking of its own.
    return page(server, player, listKey(kArenaChaoJi, asked.subId + "." + asked.groupId), asked);
  });
  server.handle(kMythLineRank, [&server](PlayerData& player, const PartOf& asked) {
    return page(server, player, listKey(kMythDp, asked.subId), asked);
  });
  server.handle(kClubArenaRank, [&server](PlayerData& player, const Places& asked) {
    return page(server, player, listKey(kClubArena), asked);
  });

  // Both requests share one handler: bow() treats a missing `subId` as an empty one.
  for (const auto& ask : {kWorship, kSubWorship})
    server.handle(ask, [&server](PlayerData& player, const Bow& asked) { return bow(server, player, asked); });
  server.handle(kOnekeyWorship, [&server](PlayerData& player) { return bowToAll(server, player); });
  server.onNewDay([&server](PlayerData& player) {
    // Replacing the whole entry drops yesterday's counters, so the player has all bows again
    // before the leaders are announced.
    player.set("player.playerWorship", Value::map({{"dailyWorship", Value::map()}}));
    tellLeaders(server, player);
  });
  server.onLogin([&server](PlayerData& player) { tellLeaders(server, player); });
}

}  // namespace features
}  // namespace qel
