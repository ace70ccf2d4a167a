// The requests of the Arena and the Camp Arena, and of the camps.
#include "protocol/arena.h"

#include <algorithm>
#include <cstdlib>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "server/core/CallHandler.h"
#include "server/core/Goods.h"
#include "server/features/arena/ArenaHost.h"
#include "server/features/arena/Camps.h"
#include "server/features/battleguess/GuessBoard.h"
#include "server/features/chat/ChatShares.h"
#include "server/features/crossarena/CrossArenaHost.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/rank/Ranks.h"
#include "server/neighbours/Meetings.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::arena;

/// The fighters for the guessing game, with the combat that their rankings show.
GuessBoard::Mode::Candidates guessAmong(const GuessBoard& board, ArenaHost& arena) {
  constexpr int kKnown = 100;
  return board.bestNeighbours(arena.contest(), kKnown,
                              [&](const std::string& rid) { return arena.defenceCombat(rid); });
}

/// A debug command: moves the player to a place in the Arena (0), in the Camp Arena (1) or on the World Stage (2).
std::string changeRank(Server& server, PlayerData& player, const Value& values) {
  // The number is clamped while it still has 64 bits, so a huge one becomes 1,000,000 and does not
  // wrap in the cast. Zero and negative numbers become 1, the best place.
  const auto place = static_cast<int>(std::clamp<std::int64_t>(values["rank"].integer(), 1, 1'000'000));
  // A template, because the two host types share no more here than admit() and moveTo(). admit()
  // has to come first: in an ArenaHost it also enters the player into the contest and the season
  // in which moveTo() then works. An empty text means that the move was made.
  const auto move = [&](auto& host) -> std::string {
    if (host.admit(player)) return "That is not open to you yet.";
    host.moveTo(player, place);
    return {};
  };
  const std::int64_t which = values["index"].integer();
  // The World Stage has a host of another type, so it cannot join the choice below. There, 1 is
  // the Camp Arena, and each other number falls to the Arena.
  if (which == 2) return move(server.get<CrossArenaHost>());
  return move(which == 1 ? server.get<ArenaHosts>().camps : server.get<ArenaHosts>().arena);
}

/// Each request goes to the arena that it names, if the player may enter there.
template <class Params, class Reply, class Work>
void handle(Server& server, const Ask<Params, Reply>& ask, Work work) {
  // The closure is kept and runs for later requests, so `work` is copied into it, while the server
  // is held by reference and must outlive it.
  server.handle(ask, [&server, work](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
    auto& arenas = server.get<ArenaHosts>();
    ArenaHost& host = asked.arenaType == kGroupArenaType ? arenas.camps : arenas.arena;
    // A code other than 0 ends the request before `work` is called. Handlers may therefore rely on
    // a player who has a contest and is in the present season.
    if (const int code = host.admit(player)) return code;
    return callHandler(work, asked, host, player);
  });
}

/// Adds the rankings of both arenas: the present ones, and one for each season, which is empty except in that season.
void addRankings(Server& server, ArenaHosts& arenas) {
  auto& ranks = server.get<Ranks>();
  using protocol::rank::listKey;
  const auto rankings = [&](std::string key, ArenaHost& host, const std::string& camp, const std::string& season) {
    // Asked anew on each call, so a season's list fills when its season begins and reports a size
    // of 0 when another follows, without being registered again. An empty `season` marks a present
    // ranking, which holds at all times.
    const auto holds = [&host, season] { return season.empty() || host.seasons().now().id == season; };
    // These functions outlive this call, so the key, camp and season are copied into them. Just
    // the host is held by reference.
    ranks.add(std::move(key),
              Ranks::Order{
                  .places =
                      [=, &host](int from, int to) {
                        return holds() ? host.contest(camp).places(from, to) : std::vector<std::string>();
                      },
                  .placeOf = [=, &host](std::string_view id) { return holds() ? host.contest(camp).placeOf(id) : 0; },
                  .size = [=, &host] { return holds() ? host.contest(camp).size() : 0; },
                  .more = [&host](std::string_view id, Value& row) { row.set("value", host.defenceCombat(id)); }});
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
    // The season lists of all four camps share one type. The camp at the end of the key tells them
    // apart: season S gives "S.Group_1" to "S.Group_4".
    for (const std::string& season : config.getKeysOfTable("GroupArenaSeason"))
      rankings(listKey(protocol::rank::kArenaChaoJi, season + "." + camp), arenas.camps, camp, season);
  }
}

}  // namespace

namespace features {

// Connects both arenas to the server. It has to run once at the start, and what it registers keeps
// references to the hosts, which belong to the server.
void arena(Server& server) {
  auto& arenas = server.get<ArenaHosts>();
  server.get<Meetings>().addFacts([&arenas](PlayerData& person, const std::string& neighbour, Value& facts) {
    // A place of 0 means that somebody is not ranked, and then no facts are added. With places 40
    // and 37 the facts are rank 37 and a distance of 3.
    const int own = arenas.arena.placeOf(person), other = arenas.arena.contest().placeOf(neighbour);
    if (own == 0 || other == 0) return;
    facts.set("rank", other);
    facts.set("places", std::abs(own - other));
  });
  server.get<GuessBoard>().add(
      GameEnvType::kArena,
      {.candidates = [&] { return guessAmong(server.get<GuessBoard>(), arenas.arena); },
       .fight = [&](const std::string&, const std::string& attacker,
                    const std::string& defender) { return arenas.arena.contest().exhibition(attacker, defender); }});
  using Host = ArenaHost;
  // A lambda, because a call through a member pointer could not leave out the second parameter of
  // describe().
  handle(server, kArenaData, [](Host& host, PlayerData& player) { return host.describe(player); });
  handle(server, kRefreshPlayer, &Host::otherRivals);
  handle(server, kMyRank, &Host::ownPlace);
  // challenge() has overloads, so its bare name would be ambiguous here. The lambda picks the one
  // that takes a request; bow() below needs the same.
  handle(server, kChallenge,
         [](Host& host, PlayerData& player, const ChosenRival& rival) { return host.challenge(player, rival); });
  handle(server, kArenaWipe, &Host::sweep);
  handle(server, kGetAllOnekeyStronger, &Host::sweepAll);
  handle(server, kArenaRevenge, &Host::revenge);
  handle(server, kBuyChallengeTimes, &Host::buyTimes);
  handle(server, kGetScoreReward, &Host::takeScoreReward);
  handle(server, kGetAllScoreReward, &Host::takeScoreRewards);
  handle(server, kGetRankReward, &Host::takeRankReward);
  handle(server, kGetSeasonReward, &Host::takePrize);
  handle(server, kArenaReport, &Host::reports);
  handle(server, kReport, &Host::watch);
  handle(server, kGiveThumbsUp, &Host::like);
  handle(server, kArenaWorship, [](Host& host, PlayerData& player, const Bow& bow) { return host.bow(player, bow); });
  handle(server, kGetAllOnekeyWorship, &Host::bowToAll);
  handle(server, kChangeDeclare, &Host::setMotto);
  handle(server, kChangePlayerImage, &Host::setHead);
  handle(server, kAutoEmbattleTeam, &Host::saveStrongestTeam);
  handle(server, kOffTip, &Host::markRuleRead);

  // The pointer is captured by value, since the loop variable is gone when a report is shared.
  // Each arena is registered under its own team type, which leads a shared report back to the
  // right host.
  for (ArenaHost* host : {&arenas.arena, &arenas.camps})
    server.get<ChatShares>().reports(
        host->kind().team,
        {.show = [host](PlayerData& player, const Value& id) { return host->reportForChat(player, id.text()); },
         .records = [host](const Value& fight) { return host->records(fight); }});

  addRankings(server, arenas);
  camps(server);
  server.get<DebugOperations>().add(
      454, [&server](PlayerData& player, const Value& values) { return changeRank(server, player, values); });
}

}  // namespace features
}  // namespace qel
