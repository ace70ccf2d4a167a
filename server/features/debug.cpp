#include "protocol/debug.h"

#include "server/features/debug/DebugOperations.h"

namespace qel::features {

void debug(Server& server) {
  const auto& operations = server.get<DebugOperations>();
  server.handle(protocol::debug::kDebugOperation, [&](Request request) { return operations.run(request); });
}

}  // namespace qel::features
