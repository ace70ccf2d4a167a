#pragma once

#include <exception>
#include <string>

namespace qel {

struct Options;
class Strings;

/// Why the game can't begin or go on, in words for whoever plays. `folder` is where it keeps its own players.
std::string startProblem(const Strings& strings, const std::exception& error, const std::string& folder);

/// Says it in a window: whoever starts the game by an icon sees no terminal.
void showProblem(const std::string& problem, const Options& options, const Strings& strings);

}  // namespace qel
