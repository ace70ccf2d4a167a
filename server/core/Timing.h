#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace qel {

class PlayerData;
class Server;

/// What begins anew with a row of the table "Reset", for everybody at once: each day at 05:00, on Mondays, several
/// times a day, on the first of a month. It happens to each player in time, or with their next login, and once however
/// often it was due meanwhile.
///
///   resetBy(server, "Shop_BuyRefreshTime", "player.shops.refreshTimes");
///
/// sets what stands at `path`, if anything does, to the row's "setValue".
void resetBy(Server& server, std::string rule, std::string path);
void resetBy(Server& server, std::string rule, std::function<void(PlayerData&)> reset);
/// All of it happens to the player now: for makers, who can't wait.
void resetAll(Server& server, PlayerData& player);

/// Work that time brings, whoever is there: `seconds` apart on the server's clock, `offset` seconds after 05:00. So
/// every(server, "arena.prizes", 86400, 16 * 3600, ...) runs each evening at 21:00.
///
/// The work learns how often it was due since it ran last: more than once after the server was off. It is stored
/// together with what the work changes, so nothing is done twice or left out. A clock that was turned back by less than
/// a day makes the work wait; after a larger step it goes on from there, and skips what it has done before.
void every(Server& server, std::string name, std::int64_t seconds, std::int64_t offset,
           std::function<void(std::int64_t times)> work);

}  // namespace qel
