#pragma once

#include <string_view>
#include <utility>

#include "server/core/Server.h"

namespace qel {

/// Where a player's used codes are kept: {code: 1}.
inline constexpr const char* kUsedCodes = "giftCodes";

inline bool hasUsedCode(const PlayerData& player, std::string_view code) { return player.secret(kUsedCodes).has(code); }

}  // namespace qel
