#pragma once

#include <stdexcept>
#include <string>

namespace qel {

struct Options;
class Strings;

/// The game can't begin, for a reason that its player can mend. The message is a text key.
struct StartProblem : std::runtime_error {
  StartProblem(const std::string& key, std::string file) : std::runtime_error(key), file(std::move(file)) {}
  std::string file;
};

/// The folder of a game that keeps its own players: made if need be, writable, with some room, and nobody else's.
/// Throws a StartProblem.
class OwnFolder {
 public:
  explicit OwnFolder(const std::string& path);
  ~OwnFolder();
  OwnFolder(const OwnFolder&) = delete;
  OwnFolder& operator=(const OwnFolder&) = delete;

 private:
  int _lock = -1;
};

/// Says it in a window: whoever starts the game by an icon sees no terminal.
void showProblem(const StartProblem& problem, const Options& options, const Strings& strings);

}  // namespace qel
