/*
 * Keeps the developers' commands under pairs of number and "rankType", and runs the one that a
 * request names, provided that allow() was called before.
 */
#include "server/features/debug/DebugOperations.h"

#include <stdexcept>

#include "protocol/develop.h"

namespace qel {

// The same number may be added again with another `rankType`; an equal pair throws at
// registration.
void DebugOperations::add(int number, int rankType, Operation operation) {
  if (!_operations.emplace(std::pair(number, rankType), std::move(operation)).second)
    throw std::logic_error("Two debug operations have the number " + std::to_string(number));
}

std::set<int> DebugOperations::numbers() const {
  std::set<int> numbers;
  for (const auto& [operation, work] : _operations) numbers.insert(operation.first);
  return numbers;
}

Answer DebugOperations::run(Request request) const {
  const int number = request.params["op"].asInt();
  const int rankType = request.params["values"]["rankType"].asInt();
  auto found = _operations.find({number, rankType});
  // Without a command for that ranking, the general one under 0 serves.
  if (found == _operations.end()) found = _operations.find({number, 0});
  if (!_allowed || found == _operations.end()) return Answer::refuse(protocol::develop::kBadRequest);
  return Value::map({{"text", found->second(request.player, request.params["values"])}});
}

}  // namespace qel
