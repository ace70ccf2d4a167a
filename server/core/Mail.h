#pragma once

#include <string_view>

#include "common/Value.h"

namespace qel {

class PlayerData;
class Server;

/// Puts a letter into a player's mailbox, online or not: the one way in which seasons, clubs and shops send what they
/// owe. It is stored with the request that sends it. What is in it waits for who is away, and its time begins when he
/// is back; mere news grows old meanwhile.
///
///   sendMail(player, "Mail_Arena", Value::map({{"rank", 12}}), "R_AS1_HRank12");
///
/// `mail` is a row of "MailTemplate"; `customData` fills the ${names} of its text, where whatever players wrote stays
/// plain text. `rewards` are entries or the id of a row of "Reward"; without them the template's own go with it.
void sendMail(PlayerData& player, std::string_view mail, Value customData = {}, Value rewards = {});
/// For whoever many letters go out to at once: who is away is loaded only when a bagful waits for him. Here news waits,
/// too: for what somebody should still learn after a month.
void sendMail(Server& server, std::string_view roleId, std::string_view mail, Value customData = {},
              Value rewards = {});
/// Whether a letter still has these goods in it, a row of "Reward".
bool waitsInMail(PlayerData& player, std::string_view rewards);

}  // namespace qel
