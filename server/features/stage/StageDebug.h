#pragma once

namespace qel {

class Server;

/// Adds the debug operations of all campaigns: they make a point the next one, fill boxes again, and add records of
/// neighbours.
void addStageDebugOperations(Server& server);

}  // namespace qel
