#pragma once

namespace qel {

class Server;

/// The four camps. A player who has reached the level for it joins one, for good.
void camps(Server& server);

}  // namespace qel
