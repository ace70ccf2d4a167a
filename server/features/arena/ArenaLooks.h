#pragma once

#include <string>
#include <string_view>

#include "protocol/arena.h"
#include "server/core/Server.h"

namespace qel {

/// Change how a player appears in one arena: the motto that rivals read, and the portrait, whose hero stands there.
/// `part` names the arena's part of the player's data.
AnswerTo<protocol::arena::MottoNow> changeMotto(Server& server, PlayerData& player, std::string_view part,
                                                const std::string& words);
int changeArenaHead(PlayerData& player, std::string_view part, const std::string& head);

}  // namespace qel
