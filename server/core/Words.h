#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "server/core/Server.h"

namespace qel {

/// A text that a player has written for others, as they will read it: on one line, with stars in place of forbidden
/// words. Nothing for a value that is no text, or longer than `most` characters.
///
///   const auto words = wordsForOthers(server, request.params["words"], 60);
///   if (!words) return Answer::refuse(kBadRequest);
std::optional<std::string> wordsForOthers(Server& server, const Value& sent, std::int64_t most);

}  // namespace qel
