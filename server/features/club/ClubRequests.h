#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <source_location>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "protocol/club.h"
#include "server/core/CallHandler.h"
#include "server/core/Server.h"
#include "server/features/club/Clubs.h"
#include "server/features/rank/Ranks.h"

namespace qel {

// The handlers of these functions take (Server&, PlayerData&), with handleMember also the player's Club&, and at the
// end the request's parameters if they need them.
/// Handles a request that players without a club may make, too.
template <class Params, class Reply>
void handleAnybody(Server& server, const Ask<Params, Reply>& ask, auto handler,
                   std::source_location owner = std::source_location::current()) {
  const auto answer = [&server, handler](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
    return callHandler(handler, asked, server, player);
  };
  server.handle(ask, answer, owner);
}

/// Handles a request about the player's own club, and refuses it to players without one. A handler that changes the
/// club stores it with Clubs::keep.
template <class Params, class Reply>
void handleMember(Server& server, const Ask<Params, Reply>& ask, auto handler,
                  std::source_location owner = std::source_location::current()) {
  const auto answer = [&server, handler](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
    auto club = server.get<Clubs>().of(player);
    if (!club) return protocol::club::kClubGone;
    return callHandler(handler, asked, server, player, *club);
  };
  server.handle(ask, answer, owner);
}

/// The rows of a list that a page asks for, at most 20, each with its rank. `size` is the length of the whole list, and
/// `rowAt` makes the row for a place in the list, from 0.
template <class Page, class RowAt>
auto clubPage(const Page& page, std::size_t size, const RowAt& rowAt) {
  constexpr int kMost = 20;
  const int first = std::clamp(page.start.value_or(1), 1, 1'000'000);
  const int last = std::max(page.end.value_or(0), 0);
  std::vector<decltype(rowAt(std::size_t{}))> rows;
  for (int rank = first; rank <= std::min({last ? last : first + kMost - 1, first + kMost - 1, static_cast<int>(size)});
       ++rank) {
    rows.push_back(rowAt(static_cast<std::size_t>(rank) - 1));
    if constexpr (std::is_same_v<decltype(rowAt(std::size_t{})), Value>)
      rows.back().set("rank", rank);
    else
      rows.back().rank = rank;
  }
  return rows;
}

/// A ranking of clubs. Its rows show the clubs' leaders and emblems. `clubs` returns scores and club ids, the best
/// first.
Ranks::Order rankingOf(Server& server, std::function<std::vector<std::pair<std::int64_t, std::string>>()> clubs);

// Each of these functions registers the requests of one part of clubs.
void clubJoining(Server& server);
void clubMembers(Server& server);
void clubDonations(Server& server);
/// Whether the player can still take today's gift in the clubhouse.
bool hasDailyGift(const PlayerData& player);
void clubTrunk(Server& server);
void clubTraining(Server& server);
void clubBoss(Server& server);
void clubArena(Server& server);
void clubBonus(Server& server);
void clubDebug(Server& server);

}  // namespace qel
