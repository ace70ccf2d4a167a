#pragma once

namespace qel {

class Server;

/// The four camps: whoever is grown enough joins one, once and for good.
void camps(Server& server);

}  // namespace qel
