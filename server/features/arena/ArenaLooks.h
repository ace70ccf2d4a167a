#pragma once

#include <string>
#include <string_view>

#include "server/core/Server.h"

namespace qel {

/// How a player appears in one arena: the words that rivals read, and whose puppet stands there. `part` names the
/// arena's part of the player's data.
Answer changeMotto(Server& server, PlayerData& player, std::string_view part, const Value& words);
Answer changeArenaHead(PlayerData& player, std::string_view part, const std::string& head);

}  // namespace qel
