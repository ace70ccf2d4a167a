#pragma once

#include <string>
#include <string_view>

#include "protocol/arena.h"
#include "server/core/Server.h"

namespace qel {

/// How a player appears in one arena: the words that rivals read, and whose puppet stands there. `part` names the
/// arena's part of the player's data.
AnswerTo<protocol::arena::MottoNow> changeMotto(Server& server, PlayerData& player, std::string_view part,
                                                const std::string& words);
int changeArenaHead(PlayerData& player, std::string_view part, const std::string& head);

}  // namespace qel
