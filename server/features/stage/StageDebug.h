#pragma once

namespace qel {

class Server;

/// Debug operations of all campaigns: they go to a point, fill boxes again, and put neighbours among the records.
void addStageDebugOperations(Server& server);

}  // namespace qel
