#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <utility>

#include "common/Value.h"
#include "server/core/Server.h"

namespace qel {

/// Commands for developers, which skip to a later stage, fill a club or move the clock. Each feature adds its own by
/// the numbers in its table "DebugEntry", from which the client's debug box shows them:
///
///   server.get<DebugOperations>().add(172, [](PlayerData& player, const Value& values) { ... return "done"; });
///
/// All are refused unless the server was started with --debug.
class DebugOperations {
 public:
  /// Gets the values that were typed, all of them texts. Returns the text to show; "" shows "Done.".
  using Operation = std::function<std::string(PlayerData&, const Value& values)>;

  explicit DebugOperations(Server&) {}
  void add(int number, Operation operation) { add(number, 0, std::move(operation)); }
  /// Operations on rankings share a number. The "rankType" that is typed chooses among them.
  void add(int number, int rankType, Operation operation);
  /// The numbers of all operations.
  std::set<int> numbers() const;
  void allow() { _allowed = true; }
  Answer run(Request request) const;

 private:
  // By the operation's number and its "rankType"; that is 0 for operations that belong to no ranking.
  std::map<std::pair<int, int>, Operation> _operations;
  bool _allowed = false;
};

}  // namespace qel
