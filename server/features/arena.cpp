// The requests of the Arena and the Camp Arena, and of the camps.
#include "protocol/arena.h"

#include <algorithm>
#include <cstdlib>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "server/core/CallHandler.h"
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

/// The fighters for the guessing game: the best hundred of the Arena.
GuessBoard::Mode::Candidates guessAmong(Server& server, Contest& contest) {
  constexpr int kKnown = 100;
  GuessBoard::Mode::Candidates candidates;
  for (const std::string& rid : contest.places(1, kKnown))
    candidates.fighters.push_back({rid, server.get<Neighbours>().combat(rid)});
  return candidates;
}

/// A debug command: moves the player to a place in the Arena (0), in the Camp Arena (1) or on the World Stage (2).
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

/// Each request goes to the arena that it names, if the player may enter there.
template <class Params, class Reply, class Work>
void handle(Server& server, const Ask<Params, Reply>& ask, Work work) {
  server.handle(ask, [&server, work](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
    auto& arenas = server.get<ArenaHouses>();
    ArenaHouse& house = asked.arenaType == kGroupArenaType ? arenas.camps : arenas.arena;
    if (const int code = house.admit(player)) return code;
    return callHandler(work, asked, house, player);
  });
}

/// Adds the rankings of both arenas: the present ones, and one for each season, which is empty except in that season.
void addRankings(Server& server, ArenaHouses& arenas) {
  auto& ranks = server.get<Ranks>();
  using protocol::rank::listKey;
  const auto rankings = [&](std::string key, ArenaHouse& house, const std::string& camp, const std::string& season) {
    const auto holds = [&house, season] { return season.empty() || house.seasons().now().id == season; };
    ranks.add(std::move(key),
              Ranks::Order{
                  .places =
                      [=, &house](int from, int to) {
                        return holds() ? house.contest(camp).places(from, to) : std::vector<std::string>();
                      },
                  .placeOf = [=, &house](std::string_view id) { return holds() ? house.contest(camp).placeOf(id) : 0; },
                  .size = [=, &house] { return holds() ? house.contest(camp).size() : 0; }});
  };
  ConfigReader& config = server.world().config();
  rankings(listKey(protocol::rank::kArena), arenas.arena, {}, {});
  for (const std::string& season : config.getKeysOfTable("ArenaSeason"))
    rankings(listKey(protocol::rank::kArena, season), arenas.arena, {}, season);
  const std::pair<int, const char*> groups[] = {{protocol::rank::kArenaPaVoni, "Group_1"},
                                                {protocol::rank::kArenaChaoJi, "Group_2"},
                                                {protocol::rank::kArenaTolVek, "Group_3"},
                                                {protocol::rank::kArenaYiShiJie, "Group_4"}};
  for (const auto& [type, camp] : groups) {
    rankings(listKey(type), arenas.camps, camp, {});
    for (const std::string& season : config.getKeysOfTable("GroupArenaSeason"))
      rankings(listKey(protocol::rank::kArenaChaoJi, season + "." + camp), arenas.camps, camp, season);
  }
}

}  // namespace

namespace features {

void arena(Server& server) {
  auto& arenas = server.get<ArenaHouses>();
  server.get<Meetings>().addFacts([&arenas](PlayerData& person, const std::string& neighbour, Value& facts) {
    const int own = arenas.arena.placeOf(person), other = arenas.arena.contest().placeOf(neighbour);
    if (own == 0 || other == 0) return;
    facts.set("rank", other);
    facts.set("places", std::abs(own - other));
  });
  server.get<GuessBoard>().add(
      GameEnvType::kArena,
      {.candidates = [&] { return guessAmong(server, arenas.arena.contest()); },
       .fight = [&](const std::string&, const std::string& attacker,
                    const std::string& defender) { return arenas.arena.contest().exhibition(attacker, defender); }});
  using House = ArenaHouse;
  handle(server, kArenaData, [](House& house, PlayerData& player) { return house.describe(player); });
  handle(server, kRefreshPlayer, &House::otherRivals);
  handle(server, kMyRank, &House::ownPlace);
  handle(server, kChallenge,
         [](House& house, PlayerData& player, const ChosenRival& rival) { return house.challenge(player, rival); });
  handle(server, kArenaWipe, &House::sweep);
  handle(server, kGetAllOnekeyStronger, &House::sweepAll);
  handle(server, kArenaRevenge, &House::revenge);
  handle(server, kBuyChallengeTimes, &House::buyTimes);
  handle(server, kGetScoreReward, &House::takeScoreReward);
  handle(server, kGetAllScoreReward, &House::takeScoreRewards);
  handle(server, kGetRankReward, &House::takeRankReward);
  handle(server, kGetSeasonReward, &House::takePrize);
  handle(server, kArenaReport, &House::reports);
  handle(server, kReport, &House::watch);
  handle(server, kGiveThumbsUp, &House::like);
  handle(server, kArenaWorship,
         [](House& house, PlayerData& player, const Bow& bow) { return house.bow(player, bow); });
  handle(server, kGetAllOnekeyWorship, &House::bowToAll);
  handle(server, kChangeDeclare, &House::setMotto);
  handle(server, kChangePlayerImage, &House::setHead);
  handle(server, kAutoEmbattleTeam, &House::saveStrongestTeam);
  handle(server, kOffTip, &House::markRuleRead);

  for (ArenaHouse* house : {&arenas.arena, &arenas.camps})
    server.get<ChatShares>().reports(
        house->kind().team,
        {.show = [house](PlayerData& player, const Value& id) { return house->reportForChat(player, id.text()); },
         .records = [house](const Value& fight) { return house->records(fight); }});

  addRankings(server, arenas);
  camps(server);
  server.get<DebugOperations>().add(
      454, [&server](PlayerData& player, const Value& values) { return changeRank(server, player, values); });
}

}  // namespace features
}  // namespace qel
