// The Arena and the Camp Arena, and the camps whose colours people fight in.
#include "protocol/arena.h"

#include <algorithm>
#include <cstdlib>

#include "common/Number.h"
#include "server/core/Goods.h"
#include "server/features/arena/ArenaHouse.h"
#include "server/features/arena/Camps.h"
#include "server/features/battleguess/GuessBoard.h"
#include "server/features/chat/ChatShares.h"
#include "server/features/crossarena/CrossArenaHouse.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/rank/Ranks.h"
#include "server/neighbours/Meetings.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::arena;

/// The best hundred, whom everybody knows.
GuessBoard::Scene::Card guessAmong(Server& server, Contest& order) {
  constexpr int kKnown = 100;
  GuessBoard::Scene::Card card;
  for (const std::string& rid : order.places(1, kKnown))
    card.fighters.push_back({rid, server.get<Neighbours>().combat(rid)});
  return card;
}

/// Where the player stands: in the Arena (0), in the Camp Arena (1), on the World Stage (2).
std::string changeRank(Server& server, PlayerData& player, const Value& values) {
  const auto place = static_cast<int>(std::clamp<std::int64_t>(values["rank"].integer(), 1, 1'000'000));
  const auto move = [&](auto& house) -> std::string {
    if (house.admit(player)) return "That is not open to you yet.";
    house.moveTo(player, place);
    return {};
  };
  const std::int64_t which = values["index"].integer();
  if (which == 2) return move(server.get<CrossArenaHouse>());
  return move(which == 1 ? server.get<ArenaHouses>().camps : server.get<ArenaHouses>().arena);
}

}  // namespace

namespace features {

void arena(Server& server) {
  auto& arenas = server.get<ArenaHouses>();
  const auto handle = [&](int opcode, std::function<Answer(ArenaHouse&, PlayerData&, const Value&)> work) {
    server.handle(opcode, [&arenas, work = std::move(work)](Request request) {
      ArenaHouse& house = request.params["arenaType"].view() == kGroupArenaType ? arenas.camps : arenas.arena;
      if (const int code = house.admit(request.player)) return Answer::refuse(code);
      return work(house, request.player, request.params);
    });
  };
  server.get<Meetings>().learn([&arenas](PlayerData& person, const std::string& neighbour, Value& facts) {
    const int own = arenas.arena.placeOf(person), other = arenas.arena.order().placeOf(neighbour);
    if (own == 0 || other == 0) return;
    facts.set("rank", other);
    facts.set("places", std::abs(own - other));
  });
  server.get<GuessBoard>().add(
      GameEnvType::kArena,
      {.card = [&] { return guessAmong(server, arenas.arena.order()); },
       .fight = [&](const std::string&, const std::string& attacker,
                    const std::string& defender) { return arenas.arena.order().exhibition(attacker, defender); }});
  using Way = Contest::Way;
  handle(kArenaData, [](ArenaHouse& house, PlayerData& player, const Value&) { return Answer(house.tell(player)); });
  handle(kRefreshPlayer,
         [](ArenaHouse& house, PlayerData& player, const Value&) { return Answer(house.tell(player, true)); });
  handle(kMyRank, [](ArenaHouse& house, PlayerData& player, const Value&) {
    return Answer(Value::map({{"rank", house.placeOf(player)}, {"resting", house.resting()}}));
  });
  handle(kChallenge, [](ArenaHouse& house, PlayerData& player, const Value& params) {
    return house.challenge(player, params, Way::Fight);
  });
  handle(kArenaWipe, [](ArenaHouse& house, PlayerData& player, const Value& params) {
    return house.challenge(player, params, Way::Sweep);
  });
  handle(kGetAllOnekeyStronger,
         [](ArenaHouse& house, PlayerData& player, const Value&) { return house.wipeAll(player); });
  handle(kArenaRevenge,
         [](ArenaHouse& house, PlayerData& player, const Value& params) { return house.revenge(player, params); });
  handle(kBuyChallengeTimes,
         [](ArenaHouse& house, PlayerData& player, const Value& params) { return house.buyTimes(player, params); });
  handle(kGetScoreReward, [](ArenaHouse& house, PlayerData& player, const Value& params) {
    return house.takeRewards(player, ArenaRewardType::kScore, std::max(countOf(params["score"]), 1));
  });
  handle(kGetAllScoreReward, [](ArenaHouse& house, PlayerData& player, const Value&) {
    return house.takeRewards(player, ArenaRewardType::kScore, 0);
  });
  handle(kGetRankReward, [](ArenaHouse& house, PlayerData& player, const Value& params) {
    return house.takeRewards(player, ArenaRewardType::kRank, std::max(countOf(params["rank"]), 1));
  });
  handle(kGetSeasonReward, [](ArenaHouse& house, PlayerData& player, const Value&) { return house.takePrize(player); });
  handle(kArenaReport, [](ArenaHouse& house, PlayerData& player, const Value&) { return house.reports(player); });
  handle(kOffTip, [](ArenaHouse& house, PlayerData& player, const Value&) { return house.offTip(player); });
  handle(kReport, [](ArenaHouse& house, PlayerData& player, const Value& params) {
    return house.watch(player, params["reportId"].text());
  });
  handle(kGiveThumbsUp, [](ArenaHouse& house, PlayerData& player, const Value& params) {
    return house.like(player, params["reportId"].text());
  });
  handle(kArenaWorship, [](ArenaHouse& house, PlayerData& player, const Value& params) {
    const std::string rid = params["rid"].text();
    return rid.empty() ? Answer::refuse(GS_BAD_REQUEST) : house.worship(player, rid);
  });
  handle(kGetAllOnekeyWorship,
         [](ArenaHouse& house, PlayerData& player, const Value&) { return house.worship(player, {}); });
  handle(kChangeDeclare, [](ArenaHouse& house, PlayerData& player, const Value& params) {
    return house.declare(player, params["declareText"]);
  });
  handle(kChangePlayerImage, [](ArenaHouse& house, PlayerData& player, const Value& params) {
    return house.wear(player, params["headImg"].text());
  });
  handle(kAutoEmbattleTeam, [](ArenaHouse& house, PlayerData& player, const Value&) { return house.lineUp(player); });

  for (ArenaHouse* house : {&arenas.arena, &arenas.camps})
    server.get<ChatShares>().reports(
        house->kind().team,
        {.show = [house](PlayerData& player, const Value& id) { return house->show(player, id.text()); },
         .records = [house](const Value& fight) { return house->records(fight); }});

  auto& ranks = server.get<Ranks>();
  const auto rankings = [&](int type, ArenaHouse& house, const std::string& camp) {
    ranks.add(protocol::rank::listKey(type),
              Ranks::Order{.places = [&house, camp](int from, int to) { return house.order(camp).places(from, to); },
                           .placeOf = [&house, camp](std::string_view id) { return house.order(camp).placeOf(id); },
                           .size = [&house, camp] { return house.order(camp).size(); }});
  };
  rankings(protocol::rank::kArena, arenas.arena, {});
  rankings(protocol::rank::kArenaPaVoni, arenas.camps, "Group_1");
  rankings(protocol::rank::kArenaChaoJi, arenas.camps, "Group_2");
  rankings(protocol::rank::kArenaTolVek, arenas.camps, "Group_3");
  rankings(protocol::rank::kArenaYiShiJie, arenas.camps, "Group_4");
  camps(server);
  server.get<DebugOperations>().add(
      454, [&server](PlayerData& player, const Value& values) { return changeRank(server, player, values); });
}

}  // namespace features
}  // namespace qel
