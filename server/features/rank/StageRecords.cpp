/*
 * Keeps a list of the quickest victories for each hard stage point in the server's secrets, sorted
 * by time, with one entry for each role id. A victory is summed up, then addToList decides whether
 * it enters the list, and only then are its fights stored as the player's secret. Pages need the
 * list alone. A replay looks up the place in the list first, then takes the player's stored fights
 * and runs the battle again from its seeds and operations.
 */
#include "server/features/rank/StageRecords.h"

#include <algorithm>
#include <utility>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/gameplay/stage/model/HardStagePoint.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "server/core/Server.h"
#include "server/features/rank/Ranks.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

struct Best {
  std::string rid;
  double time = 0, combat = 0;
  FIELDS(rid, time, combat)
};

std::string listOf(const std::string& pointId) { return "stage.best." + pointId; }
/// The player's secret with the fights of the quickest victory.
std::string fightsOf(const std::string& pointId) { return "stage.bestFights." + pointId; }

/// Puts a victory into the list of a point. False when the player was as quick before. The lowest combat of all
/// victories is kept apart from the time.
bool addToList(Server& server, const std::string& pointId, Best now) {
  // This is a copy of the stored list, so a change counts only once writeFields has put it back.
  auto list = readFields<std::vector<Best>>(std::as_const(server).secret(listOf(pointId)));
  const auto old = std::ranges::find_if(list, [&](const Best& one) { return one.rid == now.rid; });
  if (old != list.end()) {
    // The lower combat survives a quicker victory: 60000 ms with 900, then 58000 ms with 1200,
    // becomes 58000 ms with 900.
    now.combat = std::min(now.combat, old->combat);
    if (old->time <= now.time) {
      if (now.combat == old->combat) return false;
      old->combat = now.combat;
      server.secret(listOf(pointId)) = writeFields(list);
      return false;
    }
    list.erase(old);
  }
  // Equal times rank behind those who reached them earlier: a new 60 goes to the end of 50, 60,
  // 60.
  const auto place =
      std::upper_bound(list.begin(), list.end(), now, [](const Best& a, const Best& b) { return a.time < b.time; });
  list.insert(place, now);
  const auto most = static_cast<std::size_t>(server.world().config().constant("Stage_Rank_ShowNumber").integer());
  // The cut comes after the insertion, so that the new entry competes with the old ones. With room
  // for three, 55 put into 50, 60, 70 pushes out 70.
  if (list.size() > most) list.resize(most);
  server.secret(listOf(pointId)) = writeFields(list);
  return true;
}

}  // namespace

void StageRecords::noteVictory(PlayerData& player, const std::string& pointId, const std::vector<Fight>& fights) {
  Best now{player.roleId()};
  for (const Fight& fight : fights) {
    now.time += fight.frames * rules::kFrame;
    const Value team = teamCard(fight.playerData);
    for (const Value& hero : team.items()) now.combat += hero["combat"].number();
  }
  // Without this condition a slower victory would replace the fights that belong to the time in
  // the list.
  if (addToList(_server, pointId, now)) player.secret(fightsOf(pointId)) = writeFields(fights);
}

void StageRecords::addNeighbours(const std::string& pointId, int first, int count, double time, double combat) {
  const auto& town = _server.get<Neighbours>();
  // `last` is one past the end, and both ends are kept within the town. From 0 with a count of 3,
  // the numbers are 1, 2 and 3.
  for (int number = std::max(first, 1), last = std::min(number + count, Neighbours::kPerTown + 1); number < last;
       ++number)
    addToList(_server, pointId, {town.roleId(number), time, combat});
}

Value StageRecords::page(PlayerData& asking, const std::string& pointId, int from, int to) const {
  const auto list = readFields<std::vector<Best>>(std::as_const(_server).secret(listOf(pointId)));
  Value rows = Value::list(), self;
  int rank = 0;
  for (const Best& best : list) {
    ++rank;
    const bool own = best.rid == asking.roleId();
    // The asking player's row is built even outside the page. Someone at rank 42 who asks for 1 to
    // 10 gets ten rows, and the own one in `self`, which stays null for a player without an entry.
    if (!own && (rank < from || rank > to)) continue;
    Value row = rankRow(rank, _server.get<Neighbours>().resident(best.rid));
    row.set("fightTime", best.time);
    row.set("lowestCombat", best.combat);
    if (own) self = row;
    if (rank >= from && rank <= to) rows.push(row);
  }
  return Value::map({{"rows", rows}, {"self", self}, {"total", list.size()}});
}

Value StageRecords::replay(std::string_view roleId, const std::string& pointId, std::string_view teamId) const {
  const auto list = readFields<std::vector<Best>>(std::as_const(_server).secret(listOf(pointId)));
  const auto place = std::ranges::find_if(list, [&](const Best& one) { return one.rid == roleId; });
  // Both tests are needed: in a list of two, the end has offset 2, which a limit of three would
  // let through.
  PlayerData* player =
      place - list.begin() < protocol::rank::kQuickestToWatch && place != list.end() ? _server.player(roleId) : nullptr;
  auto* point = player ? dynamic_cast<HardStagePoint*>(player->world().get<Stages>().getPointById(pointId)) : nullptr;
  if (!point) return {};
  for (const Fight& fight : readFields<std::vector<Fight>>(std::as_const(*player).secret(fightsOf(pointId)))) {
    if (fight.team != point->getTeamIndexByTeamId(teamId)) continue;
    const auto battle = verifyBattle(stageBattle(player->world(), point->getSide(fight.team), fight.playerData),
                                     fight.seeds, Value::map({{"opData", fight.opData}}));
    // If the rules have changed since the fight, it may be lost now. Then there is nothing to show.
    return battle && battle->result() && battle->result()->result == kBattleSideA ? battle->records().dumpRecords()
                                                                                  : Value();
  }
  return {};
}

}  // namespace qel
