#include "server/features/debug/DebugOperations.h"

#include <stdexcept>

#include "protocol/develop.h"

namespace qel {

void DebugOperations::add(int number, Operation operation) {
  if (!_operations.emplace(number, std::move(operation)).second)
    throw std::logic_error("Two debug operations have the number " + std::to_string(number));
}

Answer DebugOperations::run(Request request) const {
  const auto found = _operations.find(static_cast<int>(request.params["op"].integer()));
  if (!_allowed || found == _operations.end()) return Answer::refuse(protocol::develop::kBadRequest);
  return Value::map({{"text", found->second(request.player, request.params["values"])}});
}

}  // namespace qel
