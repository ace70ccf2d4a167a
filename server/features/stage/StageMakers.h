#pragma once

namespace qel {

class Server;

/// Short ways for makers: further on in any campaign, boxes that are full again, a board of quick neighbours.
void stageMakers(Server& server);

}  // namespace qel
