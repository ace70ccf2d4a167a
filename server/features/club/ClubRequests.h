#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "server/core/Server.h"
#include "server/features/club/Clubs.h"
#include "server/features/rank/Ranks.h"

namespace qel {

/// What members ask about their club: refused to whoever is in none. A handler that changes the club keeps it.
void handleMember(Server& server, int opcode,
                  std::function<Answer(PlayerData& player, Club& club, const Value& params)> handler);

/// The rows from "start" to "end" of a list, at most 20, each with its rank. `row` gets the place in the list.
Value clubPage(const Value& params, std::size_t size, const std::function<Value(std::size_t place)>& row);

/// A ranking of clubs, where each is shown as who leads it. `clubs` gives what they are ranked by, the best first.
Ranks::Order rankingOf(Server& server, std::function<std::vector<std::pair<std::int64_t, std::string>>()> clubs);

// The parts of a club, each with its own requests.
void clubGifts(Server& server);
/// Nobody has tapped it today.
bool kettleWhistles(Server& server, const PlayerData& player);
void clubTrunk(Server& server);
void clubTraining(Server& server);
void clubGiant(Server& server);
void clubDerby(Server& server);
void clubBonus(Server& server);
void clubMakers(Server& server);

}  // namespace qel
