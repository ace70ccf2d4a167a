#pragma once

#include <exception>
#include <string>

namespace qel {

struct Options;
class Strings;

/// Why the game can't begin or go on, in words for the player. `folder` is where saved games are kept.
std::string startProblem(const Strings& strings, const std::exception& error, const std::string& folder);

/// Shows the problem in a window, because a player who starts the game by an icon sees no terminal.
void showProblem(const std::string& problem, const Options& options, const Strings& strings);

}  // namespace qel
