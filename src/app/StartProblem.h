#pragma once

#include <string>

#include "server/core/Database.h"

namespace qel {

struct Options;
class Strings;

/// Why a game that keeps its own players can't begin, in their words. `folder` is where it keeps them.
std::string startProblem(const Strings& strings, DatabaseError::Reason reason, const std::string& folder);

/// Says it in a window: whoever starts the game by an icon sees no terminal.
void showProblem(const std::string& problem, const Options& options, const Strings& strings);

}  // namespace qel
