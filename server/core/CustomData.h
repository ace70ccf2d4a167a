#pragma once

namespace qel {

class Server;

/// Flags and notes that the client keeps on the server, such as tutorials already seen. The server only stores them.
void keepCustomData(Server& server);

}  // namespace qel
