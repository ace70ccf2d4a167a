#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace qel {

class PlayerData;
class Server;

/// Resets something for every player at the times that a row of the table "Reset" names: each day at 05:00, on Mondays,
/// several times a day, on the first of a month. Who is offline gets the reset at the next login, once however often it
/// was due.
///
///   resetBy(server, "Shop_BuyRefreshTime", "player.shops.refreshTimes");
///
/// sets what stands at `path`, if anything does, to the row's "setValue".
void resetBy(Server& server, std::string rule, std::string path);
void resetBy(Server& server, std::string rule, std::function<void(PlayerData&)> reset);
/// Runs all resets for the player now, for debug commands.
void resetAll(Server& server, PlayerData& player);

/// Runs `work` every `seconds` on the server's clock, `offset` seconds after 05:00, whether anybody is online or not.
/// So every(server, "arena.prizes", 86400, 16 * 3600, ...) runs each evening at 21:00.
///
/// `times` is how often the work was due since it last ran: more than once after the server was off. The run is stored
/// together with what the work changes, so nothing is done twice or left out. A clock that was turned back by less than
/// a day makes the work wait; after a larger step it goes on from there, and skips what it has done before.
void every(Server& server, std::string name, std::int64_t seconds, std::int64_t offset,
           std::function<void(std::int64_t times)> work);

}  // namespace qel
