#pragma once

#include <string_view>

#include "common/Value.h"

namespace qel {

class PlayerData;
class Server;

/// Puts a letter into a player's mailbox, online or not: the one way in which seasons, clubs and shops send what they
/// owe. It is stored with the request that sends it. While the player is away, only letters without goods expire.
///
///   sendMail(player, "Mail_Arena", Value::map({{"rank", 12}}), "R_AS1_HRank12");
///
/// `mail` is a row of "MailTemplate"; `customData` fills the ${names} of its text, where whatever players wrote stays
/// plain text. `rewards` are entries or the id of a row of "Reward"; without them the template's own go with it.
void sendMail(PlayerData& player, std::string_view mail, Value customData = {}, Value rewards = {});
/// sendMail() for letters to many players at once: a player who is away is loaded only when too many wait for him. No
/// letter expires while he is away, so this also suits news that must still be read after a month.
void sendMail(Server& server, std::string_view roleId, std::string_view mail, Value customData = {},
              Value rewards = {});
/// Whether a letter waits whose goods were not taken yet; `rewards` is their row of "Reward".
bool waitsInMail(PlayerData& player, std::string_view rewards);

}  // namespace qel
